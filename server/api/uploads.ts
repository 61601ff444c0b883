import { readFile } from 'node:fs/promises';
import type { FastifyRequest } from 'fastify';
import sharp from 'sharp';
import { z } from 'zod';
import { isStaffRole } from '#runtime/rules/sharedRules.ts';
import type { UploadKind } from '../files/fileType.ts';
import { requestOrigin, storeUploads } from '../files/origin.ts';
import { Refusal } from '../refusal.ts';
import type { RouteFamily } from './api.ts';

const mebibyte = 1024 * 1024;
const largestSide = 2048;
const mostPixels = 40_000_000;

async function readFilePart(request: FastifyRequest, maxMebibytes: number): Promise<Buffer> {
  if (!request.isMultipart()) throw new Refusal('Invalid request');
  const part = await request.file({ limits: { fileSize: maxMebibytes * mebibyte, files: 1 } });
  if (part?.fieldname !== 'file') throw new Refusal('Invalid request');
  return part.toBuffer();
}

/** None for a file that this library cannot read: the first bytes have the say there. */
async function countPixels(bytes: Buffer): Promise<number> {
  try {
    const { height = 0, width = 0 } = await sharp(bytes, { limitInputPixels: false }).metadata();
    return height * width;
  } catch {
    return 0;
  }
}

/** A small file can unfold to a picture that no phone has the memory for. */
async function readPicture(request: FastifyRequest, maxMebibytes: number): Promise<Buffer> {
  const bytes = await readFilePart(request, maxMebibytes);
  if ((await countPixels(bytes)) > mostPixels) throw new Refusal('این تصویر بیش از اندازه بزرگ است.', 413);
  return bytes;
}

const size = (smallest: number, largest: number, usual: number) =>
  z.coerce
    .number()
    .catch(usual)
    .transform((value) => Math.min(largest, Math.max(smallest, Math.round(value))));

const thumbnail = z.object({
  url: z.string(),
  w: size(16, largestSide, 160),
  h: size(16, largestSide, 160),
  q: size(10, 90, 60),
});

export const uploads: RouteFamily = (api, { store, uploads }) => {
  const chatUploads: [path: string, kind: UploadKind, maxMebibytes: number][] = [
    ['/uploads/chat-image', 'image', 40],
    ['/uploads/chat-video', 'video', 20],
    ['/uploads/chat-voice', 'audio', 10],
  ];
  for (const [path, kind, maxMebibytes] of chatUploads) {
    api.user('POST', path, async ({ request, user }) => {
      const read = kind === 'image' ? readPicture : readFilePart;
      const bytes = await read(request, maxMebibytes);
      return { success: true, url: await uploads.save(bytes, kind, 'chat', user.id) };
    });
  }

  api.user('POST', '/uploads/avatar', async ({ request, user }) => {
    const bytes = await readPicture(request, 10);
    return { success: true, url: await uploads.save(bytes, 'image', 'avatar', user.id) };
  });

  /** Takes the picture out of its owner's profile too: the client saves the shorter list only afterwards. */
  api.user('POST', '/uploads/avatar/delete', async ({ body, user }) => {
    const { url } = body(z.object({ url: z.string() }));
    const upload = uploads.find(url);
    if (!upload) return {};
    if (upload.purpose !== 'avatar' || (upload.ownerId !== user.id && !isStaffRole(user.role))) {
      throw new Refusal('Forbidden', 403);
    }
    const owner = store.users.get(upload.ownerId);
    const left = owner?.avatarUrl?.split(',').filter((address) => address !== url);
    if (owner && left) store.users.put({ ...owner, avatarUrl: left.join(',') || null });
    await uploads.remove(upload);
    return {};
  });

  api.anyone('GET', '/uploads/image', async ({ query, reply, request }) => {
    const { h, q, url, w } = query(thumbnail);
    const upload = uploads.find(storeUploads(url, requestOrigin(request)));
    if (!upload?.mime.startsWith('image/')) throw new Refusal('این فایل وجود ندارد.', 404);
    const tag = `"${upload.id.slice(-36)}-${w}-${h}-${q}"`;
    reply.header('Access-Control-Allow-Origin', '*').header('Cache-Control', 'no-cache').header('ETag', tag);
    if (request.headers['if-none-match'] === tag) return reply.code(304).send();
    const original = await readFile(uploads.fileOf(upload));
    try {
      const shape = { width: w, height: h, fit: 'inside', withoutEnlargement: true } as const;
      const picture = await sharp(original).rotate().resize(shape).webp({ quality: q }).toBuffer();
      return reply.type('image/webp').send(picture);
    } catch {
      // Pictures that only some devices can read are shown by those as they are.
      return reply.type(upload.mime).send(original);
    }
  });
};
