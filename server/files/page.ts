import { createHash } from 'node:crypto';
import { existsSync, readdirSync } from 'node:fs';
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

function latestPage(builds: string): string | null {
  const pages = join(builds, 'pages');
  // Named after the times of the builds.
  const times = existsSync(pages) ? readdirSync(pages).map(Number) : [];
  return times.length > 0 ? join(pages, String(Math.max(...times))) : null;
}

/** A later page may need a later server, so this one stays with its own until a build has deleted that. */
function pageFinder(builds: string): () => string | null {
  let own = latestPage(builds);
  return () => {
    if (!own || !existsSync(own)) own = latestPage(builds);
    return own;
  };
}

/** Paths without an extension belong to the app, which draws a page for each. */
const filePath = /^(\/[\w-]+)+(\.[\w-]+)+$/;

/**
 * Serves the client: `index.html`, the files beside it, and the scripts of all builds, as players keep their pages open.
 * Requests to `phoneAddress` over plain HTTP are redirected to HTTPS, without which a phone cannot sign in.
 */
export async function servePage(app: FastifyInstance, builds: string, phoneAddress: string | null) {
  const findPage = pageFinder(builds);
  const refuse = (reply: FastifyReply) => reply.code(404).send({ message: 'این نشانی وجود ندارد.' });

  function answer(request: FastifyRequest, reply: FastifyReply) {
    if (request.protocol === 'http' && request.hostname === phoneAddress) {
      return reply.redirect(`https://${request.host}${request.url}`);
    }
    return sendOwn(reply, 'index.html');
  }

  function sendOwn(reply: FastifyReply, name: string, mediaHosts?: string) {
    const folder = findPage();
    return folder ? sendPage(reply, join(folder, name), mediaHosts) : refuse(reply);
  }

  await app.register(fastifyStatic, {
    root: join(builds, 'assets'),
    prefix: '/assets/',
    index: false,
    decorateReply: false,
    cacheControl: false,
    preCompressed: true,
    setHeaders(reply) {
      // Their names have a hash of the content.
      reply.header('Cache-Control', 'public, max-age=31536000, immutable');
      reply.header('X-Content-Type-Options', 'nosniff');
    },
  });
  app.setNotFoundHandler(async (request, reply) => {
    const path = request.url.split('?', 1)[0] ?? '/';
    const isRead = request.method === 'GET' || request.method === 'HEAD';
    if (!isRead || /^\/(api|assets|media|uploads|pay|socket\.io)\//.test(path)) return refuse(reply);
    if (extname(path) === '') return answer(request, reply);
    const folder = findPage();
    if (!folder || !filePath.test(path) || !existsSync(join(folder, path))) return refuse(reply);
    reply.header('Cache-Control', 'no-cache').header('X-Content-Type-Options', 'nosniff');
    return reply.sendFile(path, folder, { cacheControl: false });
  });
  app.get('/', answer);
  app.get('/index.html', answer);
  app.get('/effect-viewer/index.html', (_request, reply) => sendOwn(reply, 'effect-viewer/index.html'));
  // Artists may enter the address of a model anywhere.
  app.get('/model-rig-auto/index.html', (_request, reply) =>
    sendOwn(reply, 'model-rig-auto/index.html', 'http: https:'),
  );
}
