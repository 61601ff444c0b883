import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';

/**
 * Serves packed media. Bundles have a hash in their name and are cached for good; the manifest and single files are
 * revalidated.
 */
export async function serveMedia(app: FastifyInstance, folder: string) {
  await app.register(fastifyStatic, {
    root: folder,
    prefix: '/media/',
    index: false,
    decorateReply: false,
    cacheControl: false,
    preCompressed: true,
    setHeaders(response, path) {
      response.setHeader(
        'Cache-Control',
        path.endsWith('.bundle') ? 'public, max-age=31536000, immutable' : 'no-cache',
      );
      response.setHeader('Access-Control-Allow-Origin', '*');
      response.setHeader('Access-Control-Expose-Headers', 'ETag');
      response.setHeader('X-Content-Type-Options', 'nosniff');
    },
  });
}
