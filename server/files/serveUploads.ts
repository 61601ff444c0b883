import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import { uploadsPath } from './origin.ts';

/** Uploaded files under their own addresses, readable by any page, never run as one. */
export async function serveUploads(app: FastifyInstance, { store, uploads }: ServerContext) {
  await app.register(fastifyStatic, { root: uploads.folder, serve: false });
  app.get<{ Params: { '*': string } }>(`${uploadsPath}*`, (request, reply) => {
    const upload = store.uploads.get(request.params['*']);
    if (!upload) throw new Refusal('این فایل وجود ندارد.', 404);
    reply
      .header('Access-Control-Allow-Origin', '*')
      .header('Content-Security-Policy', "default-src 'none'; sandbox")
      .header('X-Content-Type-Options', 'nosniff')
      // A deleted picture has to be missed: every use asks whether it is still there.
      .header('Cache-Control', 'no-cache')
      .type(upload.mime);
    return reply.sendFile(upload.id, uploads.folder, { cacheControl: false, contentType: false });
  });
}
