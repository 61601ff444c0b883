import { createReadStream, createWriteStream } from 'node:fs';
import { basename } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { FastifyRequest } from 'fastify';
import sharp from 'sharp';
import { z } from 'zod';
import { isStaffRole } from '#rules/sharedRules.ts';
import { requestOrigin, storeUploads, uploadPathOf } from '../files/origin.ts';
import { deletePicture } from '../players/pictures.ts';
import { Refusal } from '../refusal.ts';
import { refuseUnlessAbove } from '../staff/rights.ts';
import type { RouteFamily } from './api.ts';

const mebibyte = 1024 * 1024;
const mostPixels = 40_000_000;

/** Yields the file's bytes; reports an interrupted or malformed body as the client's error, not as a disk error. */
async function* readBody(file: AsyncIterable<Buffer>) {
  try {
    yield* file;
  } catch {
    throw new Refusal('Invalid request');
  }
}

/** Streams the request's one file to this path, so that large uploads do not fill the memory. */
async function receiveFile(request: FastifyRequest, maxMebibytes: number, path: string) {
  if (!request.isMultipart()) throw new Refusal('Invalid request');
  const limits = { fields: 0, files: 1, parts: 1, fileSize: maxMebibytes * mebibyte };
  const part = await request.file({ limits }).catch(({ statusCode = 400 }) => {
    throw new Refusal('Invalid request', statusCode);
  });
  if (part?.fieldname !== 'file') throw new Refusal('Invalid request');
  await pipeline(part.file, readBody, createWriteStream(path));
  if (part.file.truncated) {
    throw new Refusal(`حجم فایل نباید بیشتر از ${maxMebibytes} مگابایت باشد.`, 413);
  }
}

/** Zero for a file that the image library cannot read; such files are judged by their signature alone. */
async function countPixels(path: string): Promise<number> {
  try {
    const { height = 0, width = 0 } = await sharp(path, { limitInputPixels: false }).metadata();
    return height * width;
  } catch {
    return 0;
  }
}

const pictureSize = z.object({
  url: z.string(),
  w: z.coerce.number().catch(160),
  h: z.coerce.number().catch(160),
});

const uploadPlaces = [
  ['/uploads/chat-image', 'image', 'chat', 40],
  ['/uploads/chat-video', 'video', 'chat', 20],
  ['/uploads/chat-voice', 'audio', 'chat', 10],
  ['/uploads/avatar', 'image', 'avatar', 10],
] as const;

export const uploads: RouteFamily = (api, context) => {
  const { store, uploads } = context;
  for (const [path, kind, purpose, maxMebibytes] of uploadPlaces) {
    api.user('POST', path, ({ request, user }) =>
      uploads.withDraft(async (draft) => {
        await receiveFile(request, maxMebibytes, draft);
        // A small file can decode to a picture that exceeds a phone's memory.
        if (kind === 'image' && (await countPixels(draft)) > mostPixels) {
          throw new Refusal('این تصویر بیش از اندازه بزرگ است.', 413);
        }
        return { success: true, url: await uploads.keep(draft, kind, purpose, user.id) };
      }),
    );
  }

  /** The client saves its shorter list only afterwards. */
  api.user('POST', '/uploads/avatar/delete', async ({ body, session, user }) => {
    const { url } = body(z.object({ url: z.string() }));
    const upload = uploads.find(url);
    if (!upload) return {};
    const owner = store.users.get(upload.ownerId);
    if (upload.purpose !== 'avatar') throw new Refusal('Forbidden', 403);
    if (upload.ownerId !== user.id) {
      if (!(session.kind === 'player' && isStaffRole(user.role))) throw new Refusal('Forbidden', 403);
      if (owner) refuseUnlessAbove(user, owner);
    }
    await deletePicture(context, upload);
    return {};
  });

  /** Sends a scaled copy of at least the requested size; the page scales it down. */
  api.anyone('GET', '/uploads/image', async ({ query, reply, request }) => {
    const { h, url, w } = query(pictureSize);
    const storedUrl = storeUploads(url, requestOrigin(request));
    if (uploadPathOf(storedUrl) === null) throw new Refusal('فقط تصویرهای خود نوارو نمایش داده می‌شوند.', 404);
    const upload = uploads.find(storedUrl);
    if (!upload?.mime.startsWith('image/')) throw new Refusal('این فایل وجود ندارد.', 404);
    const preview = await uploads.previewOf(upload, Math.max(w, h));
    // Formats that the server cannot decode are sent unchanged; some devices can show them.
    const path = preview ?? uploads.fileOf(upload);
    const tag = `"${basename(path)}"`;
    reply.header('Access-Control-Allow-Origin', '*').header('Cache-Control', 'no-cache').header('ETag', tag);
    if (request.headers['if-none-match'] === tag) return reply.code(304).send();
    return reply.type(preview ? 'image/webp' : upload.mime).send(createReadStream(path));
  });
};
