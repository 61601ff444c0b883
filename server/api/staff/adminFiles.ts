/*
 * Lets staff list and delete files in two places, the uploaded files and the server's own data
 * folder, and read files of the latter. A listing may leave out the path, while reading and
 * deleting need one.
 */
import { basename } from 'node:path';
import { z } from 'zod';
import { contentTypeOf, harmlessHeaders } from '../../files/contentType.ts';
import { requestOrigin } from '../../files/origin.ts';
import { serverFiles, uploadedFiles } from '../../staff/files.ts';
import type { RouteFamily } from '../api.ts';

const folderQuery = z.object({ path: z.string().default('') });
const file = z.object({ path: z.string() });

export const adminFiles: RouteFamily = (api, context) => {
  const uploaded = uploadedFiles(context);
  const own = serverFiles(context.options.dataFolder);

  api.staff('GET', '/admin/system/ftp-browse', ({ query, request }) =>
    uploaded.list(query(folderQuery).path, requestOrigin(request)),
  );
  api.staff('POST', '/admin/system/ftp-delete', async ({ body, user }) => {
    // The user is passed along and the removal is awaited, so a failure reaches the caller instead
    // of an empty answer.
    await uploaded.remove(body(file).path, user);
    return {};
  });

  api.staff('GET', '/admin/system/fs-browse', ({ query, request }) =>
    own.list(query(folderQuery).path, requestOrigin(request)),
  );
  api.staff('POST', '/admin/system/fs-delete', ({ body }) => {
    own.remove(body(file).path);
    return {};
  });
  api.staff('GET', '/admin/system/fs-content', ({ query, reply }) => {
    const { path } = query(file);
    const content = own.read(path);
    // `Cache-Control` comes after the spread, so it wins over an entry of the same name. The
    // content type is chosen by the file's name without its folders.
    return reply
      .headers({ ...harmlessHeaders, 'Cache-Control': 'no-store' })
      .type(contentTypeOf(basename(path)))
      .send(content);
  });
};
