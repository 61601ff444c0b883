import { createWriteStream } from 'node:fs';
import { open } from 'node:fs/promises';
import { basename } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { UserId } from '#rules/records/ids.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { createAllowance } from '../allowance.ts';
import { refuseMissingFile } from '../files/browsedFolder.ts';
import { harmlessHeaders } from '../files/contentType.ts';
import { requestOrigin, storeUploads, uploadPathOf } from '../files/origin.ts';
import { deletePicture } from '../players/pictures.ts';
import { Refusal } from '../refusal.ts';
import { refuseUnlessAbove } from '../staff/rights.ts';
import type { RouteFamily } from './api.ts';

const mebibyte = 1024 * 1024;
/** What a user may upload in a day: a hundred large photos, or twenty-five of the longest videos. */
const dailyBytes = 500 * mebibyte;
/** Each upload counts as at least this much, as it also takes a record and a name on the disk. */
const leastBytes = 64 * 1024;
/** More than a form adds to its file. */
const formBytes = 64 * 1024;

/** Yields and counts the file's bytes. An interrupted or malformed body is the client's error, not one of the disk. */
async function* readBody(file: AsyncIterable<Buffer>, spend: (bytes: number) => void) {
  try {
    for await (const bytes of file) {
      spend(bytes.length);
      yield bytes;
    }
  } catch (error) {
    throw error instanceof Refusal ? error : new Refusal('Invalid request');
  }
}

const refuseLarge = (maxMebibytes: number) => {
  throw new Refusal(`حجم فایل نباید بیشتر از ${maxMebibytes} مگابایت باشد.`, 413);
};

/** Streams the request's one file to this path, so that large uploads do not fill the memory. */
async function receiveFile(
  request: FastifyRequest,
  maxMebibytes: number,
  path: string,
  spend: (bytes: number) => void,
) {
  if (!request.isMultipart()) throw new Refusal('Invalid request');
  const limits = { fields: 0, files: 1, parts: 1, fileSize: maxMebibytes * mebibyte };
  const part = await request.file({ limits }).catch(({ statusCode = 400 }) => {
    throw new Refusal('Invalid request', statusCode);
  });
  if (part?.fieldname !== 'file') throw new Refusal('Invalid request');
  await pipeline(part.file, (file) => readBody(file, spend), createWriteStream(path));
  if (part.file.truncated) refuseLarge(maxMebibytes);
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
  const { now, store, uploads } = context;
  const allowance = createAllowance({ burst: dailyBytes, perSecond: dailyBytes / 86_400 }, now);

  function refuseBeyondAllowance(userId: UserId, bytes: number) {
    const retryAfter = allowance.secondsUntil(userId, bytes);
    if (retryAfter > 0)
      throw new Refusal('فایل‌های زیادی فرستاده‌اید. کمی بعد دوباره تلاش کنید.', 429, { retryAfter });
  }

  for (const [path, kind, purpose, maxMebibytes] of uploadPlaces) {
    api.user('POST', path, ({ request, user }) =>
      uploads.withDraft(async (draft) => {
        const announced = Number(request.headers['content-length'] ?? 0);
        if (announced > maxMebibytes * mebibyte + formBytes) refuseLarge(maxMebibytes);
        refuseBeyondAllowance(user.id, announced);
        const spend = (bytes: number) => {
          if (!allowance.spend(user.id, bytes)) refuseBeyondAllowance(user.id, bytes);
        };
        spend(leastBytes);
        await receiveFile(request, maxMebibytes, draft, spend);
        await uploads.inspect(draft, kind, user.id);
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
    reply
      .header('Access-Control-Allow-Origin', '*')
      .headers(harmlessHeaders)
      .header('Cache-Control', 'no-cache')
      .header('ETag', tag);
    if (request.headers['if-none-match'] === tag) return reply.code(304).send();
    const file = await open(path).catch((error: unknown) => {
      throw refuseMissingFile(error);
    });
    return reply.type(preview ? 'image/webp' : upload.mime).send(file.createReadStream());
  });
};
