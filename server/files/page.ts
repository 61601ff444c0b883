import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { otherMediaBase } from './downloadHost.ts';

/** Allows own files only; pictures and sounds may be blob URLs, and model decoders run as blob workers. */
function policy(scriptHashes: string[]): string {
  const base = otherMediaBase();
  const mediaHost = base ? ` ${new URL(base).origin}` : '';
  return [
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval' blob: ${scriptHashes.join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    `img-src 'self' data: blob:${mediaHost}`,
    `media-src 'self' data: blob:${mediaHost}`,
    "font-src 'self' data:",
    `connect-src 'self' ws: wss: data: blob:${mediaHost}`,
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

async function sendPage(reply: FastifyReply, folder: string) {
  const page = await readFile(join(folder, 'index.html'), 'utf8');
  return reply
    .header('Cache-Control', 'no-cache')
    .header('Content-Security-Policy', policy(inlineScriptHashes(page)))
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
      : sendPage(reply, folder);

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
      return reply.sendFile(path, earlier, { maxAge: '1y', immutable: true });
    }
    const isPage = (request.method === 'GET' || request.method === 'HEAD') && extname(path) === '';
    if (!isPage || /^\/(api|media|uploads|pay|socket\.io)\//.test(path)) {
      return reply.code(404).send({ message: 'این نشانی وجود ندارد.' });
    }
    return answer(request, reply);
  });
  app.get('/', answer);
}
