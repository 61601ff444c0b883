import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { otherMediaBase } from './downloadHost.ts';

/**
 * Allows own files only, and media of `mediaHosts`; pictures and sounds may be blob URLs, and model decoders run as blob
 * workers.
 */
function policy(scriptHashes: string[], mediaHosts: string): string {
  return [
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval' blob: ${scriptHashes.join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    `img-src 'self' data: blob: ${mediaHosts}`,
    `media-src 'self' data: blob: ${mediaHosts}`,
    "font-src 'self' data:",
    `connect-src 'self' ws: wss: data: blob: ${mediaHosts}`,
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'self'",
    "frame-ancestors 'self'",
  ].join('; ');
}

/** Hashes that allow the page's own inline scripts. */
function inlineScriptHashes(page: string): string[] {
  const scripts = [...page.matchAll(/<script>([\s\S]*?)<\/script>/g)];
  return scripts.map(([, code = '']) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`);
}

function ownMediaHost(): string {
  const base = otherMediaBase();
  return base ? new URL(base).origin : '';
}

async function sendPage(reply: FastifyReply, path: string, mediaHosts = ownMediaHost()) {
  const page = await readFile(path, 'utf8');
  return reply
    .header('Cache-Control', 'no-cache')
    .header('Content-Security-Policy', policy(inlineScriptHashes(page), mediaHosts))
    .header('X-Content-Type-Options', 'nosniff')
    .header('Referrer-Policy', 'same-origin')
    .type('text/html; charset=utf-8')
    .send(page);
}

/**
 * Serves the built client: its files, and `index.html` for every other path without a file extension. `earlier` has the
 * scripts of earlier builds, for pages that are still open. Requests to `phoneAddress` over plain HTTP are redirected to
 * HTTPS, without which a phone cannot sign in.
 */
export async function servePage(
  app: FastifyInstance,
  folder: string,
  earlier: string,
  phoneAddress: string | null,
) {
  const answer = (request: FastifyRequest, reply: FastifyReply) =>
    request.protocol === 'http' && request.hostname === phoneAddress
      ? reply.redirect(`https://${request.host}${request.url}`)
      : sendPage(reply, join(folder, 'index.html'));

  await app.register(fastifyStatic, {
    root: folder,
    index: false,
    decorateReply: false,
    cacheControl: false,
    preCompressed: true,
    setHeaders(reply, path) {
      // Files in assets/ carry a hash of their content in the name.
      const isHashed = path.startsWith(join(folder, 'assets'));
      reply.header('Cache-Control', isHashed ? 'public, max-age=31536000, immutable' : 'no-cache');
      reply.header('X-Content-Type-Options', 'nosniff');
    },
  });
  app.setNotFoundHandler(async (request, reply) => {
    const path = request.url.split('?', 1)[0] ?? '/';
    if (/^\/assets\/[\w.-]+$/.test(path) && existsSync(join(earlier, path))) {
      reply.header('X-Content-Type-Options', 'nosniff');
      return reply.sendFile(path, earlier, { maxAge: '1y', immutable: true });
    }
    const isPage = (request.method === 'GET' || request.method === 'HEAD') && extname(path) === '';
    if (!isPage || /^\/(api|media|uploads|pay|socket\.io)\//.test(path)) {
      return reply.code(404).send({ message: 'این نشانی وجود ندارد.' });
    }
    return answer(request, reply);
  });
  app.get('/', answer);
  app.get('/index.html', answer);
  app.get('/effect-viewer/index.html', (_request, reply) =>
    sendPage(reply, join(folder, 'effect-viewer/index.html')),
  );
  // Artists may enter the address of a model anywhere.
  app.get('/model-rig-auto/index.html', (_request, reply) =>
    sendPage(reply, join(folder, 'model-rig-auto/index.html'), 'http: https:'),
  );
}
