import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { ServerContext } from '../context.ts';
import { browsedFolder, refuseMissingFile } from './browsedFolder.ts';
import { contentTypeOf, harmlessHeaders } from './contentType.ts';
import { uploadsPath } from './origin.ts';

/** Serves uploaded files and those that staff have put beside them, readable by any origin, but never executable as a page. */
export async function serveUploads(app: FastifyInstance, { store, uploads }: ServerContext) {
  await app.register(fastifyStatic, { root: uploads.folder, serve: false });
  const folder = browsedFolder(uploads.folder);
  const errorHandler = (error: Error, _: unknown, reply: FastifyReply) =>
    reply.send(refuseMissingFile(error));
  app.get<{ Params: { '*': string } }>(`${uploadsPath}*`, { errorHandler }, (request, reply) => {
    const path = request.params['*'];
    const upload = store.uploads.get(path);
    const other = upload ? null : folder.read(path);
    reply
      .header('Access-Control-Allow-Origin', '*')
      .headers(harmlessHeaders)
      // Revalidated at every use, so that a deleted picture disappears.
      .header('Cache-Control', 'no-cache')
      .type(upload?.mime ?? contentTypeOf(path));
    if (!upload) return reply.send(other);
    return reply.sendFile(upload.id, uploads.folder, { cacheControl: false, contentType: false });
  });
}
