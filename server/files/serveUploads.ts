import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import { uploadsPath } from './origin.ts';

/** Serves uploaded files, readable by any origin, but never executable as a page. */
export async function serveUploads(app: FastifyInstance, { store, uploads }: ServerContext) {
  await app.register(fastifyStatic, { root: uploads.folder, serve: false });
  app.get<{ Params: { '*': string } }>(`${uploadsPath}*`, (request, reply) => {
    const upload = store.uploads.get(request.params['*']);
    if (!upload) throw new Refusal('این فایل وجود ندارد.', 404);
    reply
      .header('Access-Control-Allow-Origin', '*')
      .header('Content-Security-Policy', "default-src 'none'; sandbox")
      .header('X-Content-Type-Options', 'nosniff')
      // Revalidated at every use, so that a deleted picture disappears.
      .header('Cache-Control', 'no-cache')
      .type(upload.mime);
    return reply.sendFile(upload.id, uploads.folder, { cacheControl: false, contentType: false });
  });
}
