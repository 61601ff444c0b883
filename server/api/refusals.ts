import type { FastifyInstance, FastifyRequest } from 'fastify';
import { requestOrigin, storeUploads } from '../files/origin.ts';
import type { ServerOptions } from '../options.ts';
import { Refusal } from '../refusal.ts';

/** True for requests from pages of another origin. Media and uploads set their own CORS headers. */
function isForeign(request: FastifyRequest, page: string | null): boolean {
  const { origin } = request.headers;
  if (origin === undefined || origin === page) return false;
  // Only the host counts: behind a proxy that serves HTTPS, requests arrive over HTTP.
  return !URL.canParse(origin) || new URL(origin).host !== request.host;
}

/** Parses JSON bodies, also empty ones, and turns every error into a response with a message. */
export function refuseBadRequests(app: FastifyInstance, options: ServerOptions) {
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser(
    'application/json',
    { parseAs: 'string' },
    async (request: FastifyRequest, text: string) => {
      if (text === '') return undefined;
      try {
        return JSON.parse(storeUploads(text, requestOrigin(request)));
      } catch {
        throw new Refusal('Invalid request');
      }
    },
  );

  app.addHook('onRequest', async (request) => {
    requestOrigin(request);
    const { url: route = '' } = request.routeOptions;
    if (route.startsWith('/api/') && route !== '/api/health' && isForeign(request, options.page)) {
      throw new Refusal('Forbidden', 403);
    }
  });

  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    // A file that could not be read has already set its own type.
    reply.raw.removeHeader('Content-Type');
    if (error instanceof Refusal) {
      const { details, message, status } = error;
      if (details.retryAfter !== undefined) reply.header('Retry-After', Math.ceil(details.retryAfter));
      return reply.code(status).send({ message, ...details });
    }
    // A client that hangs up in the middle of its request is no fault of the server.
    const status = error === request.raw.errored ? 400 : error.statusCode;
    if (status && status < 500) return reply.code(status).send({ message: 'Invalid request' });
    console.error(`[api] ${request.method} ${request.routeOptions.url} failed`, error);
    return reply.code(500).send({ message: 'Internal server error' });
  });
}
