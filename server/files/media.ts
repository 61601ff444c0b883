import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import { probeFile } from './downloadHost.ts';

/**
 * Serves packed media. Bundles have a hash in their name and are cached for good; the manifest and single files are
 * revalidated.
 */
export async function serveMedia(app: FastifyInstance, folder: string) {
  app.get(`/media/${probeFile}`, (_request, reply) =>
    reply
      .header('Cache-Control', 'no-store')
      .header('Access-Control-Allow-Origin', '*')
      .type('text/plain; charset=utf-8')
      .send('User-agent: *\nDisallow: /\n'),
  );
  await app.register(fastifyStatic, {
    root: folder,
    prefix: '/media/',
    index: false,
    decorateReply: false,
    cacheControl: false,
    preCompressed: true,
    setHeaders(reply, path) {
      reply.header(
        'Cache-Control',
        path.endsWith('.bundle') ? 'public, max-age=31536000, immutable' : 'no-cache',
      );
      reply.header('Access-Control-Allow-Origin', '*');
      reply.header('Access-Control-Expose-Headers', 'ETag');
      reply.header('X-Content-Type-Options', 'nosniff');
    },
  });
}
