import { randomBytes } from 'node:crypto';
import { mkdirSync, rmSync } from 'node:fs';
import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../refusal.ts';
import type { Upload } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { canHoldScripts, type FileType, findFileType, signatureBytes, type UploadKind } from './fileType.ts';
import { storedUploadUrl, uploadPathOf } from './origin.ts';
import { createPictureProcess } from './pictureProcess.ts';
import { createPreviews } from './previews.ts';
import { eraseVideoPosition } from './videoPosition.ts';

const folders = { avatar: 'profile_upload', chat: 'chat_upload' };

async function readBeginning(path: string): Promise<Buffer> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(signatureBytes), 0, signatureBytes);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/** The folder of the uploaded files and the records that say whose they are. */
export function createUploads(store: Store, dataFolder: string, now: () => number) {
  const folder = join(dataFolder, 'uploads');
  const drafts = join(dataFolder, 'drafts');
  const previews = createPreviews(join(dataFolder, 'previews'));
  const scale = createPictureProcess('measure');
  const fileOf = (upload: Upload) => join(folder, upload.id);
  let isClosed = false;
  // Incomplete uploads of a killed server.
  rmSync(drafts, { recursive: true, force: true });
  mkdirSync(drafts, { recursive: true });

  async function remove(upload: Upload) {
    store.uploads.delete(upload.id);
    await Promise.all([rm(fileOf(upload), { force: true }), previews.remove(upload)]);
  }

  /** Passes `work` the path of a temporary file, which is deleted afterwards unless `keep` moved it. */
  async function withDraft<T>(work: (path: string) => Promise<T>): Promise<T> {
    const path = join(drafts, randomBytes(16).toString('hex'));
    try {
      return await work(path);
    } finally {
      await rm(path, { force: true });
    }
  }

  /** The draft's type by its content; throws unless uploads of this kind may have it. */
  async function readType(draft: string, kind: UploadKind): Promise<FileType> {
    const beginning = await readBeginning(draft);
    if (canHoldScripts(beginning)) throw new Refusal('فایل‌های SVG و HTML پذیرفته نمی‌شوند.');
    const type = findFileType(beginning);
    if (!type?.kinds.includes(kind)) throw new Refusal('این نوع فایل پشتیبانی نمی‌شود.');
    return type;
  }

  /**
   * Refuses a file of another kind, and a picture whose few bytes decode to more than a phone's memory. The others no
   * longer tell afterwards where they were made.
   */
  async function inspect(draft: string, kind: UploadKind, ownerId: UserId) {
    await readType(draft, kind);
    if (kind !== 'image') return eraseVideoPosition(draft);
    const size = await scale.ask(ownerId, draft);
    if (size !== 'fits') throw new Refusal('این تصویر خیلی بزرگ است؛ تصویر کوچک‌تری انتخاب کنید.', 413);
  }

  /** Moves the draft to an unguessable name and returns its stored URL. */
  async function keep(
    draft: string,
    kind: UploadKind,
    purpose: Upload['purpose'],
    ownerId: UserId,
  ): Promise<string> {
    const type = await readType(draft, kind);
    const id = `${folders[purpose]}/${randomBytes(16).toString('hex')}.${type.extension}`;
    const mime = kind === 'audio' ? type.mime.replace('video/', 'audio/') : type.mime;
    const upload: Upload = { id, ownerId, purpose, mime, createdAt: new Date(now()).toISOString() };
    await mkdir(dirname(fileOf(upload)), { recursive: true });
    await rename(draft, fileOf(upload));
    try {
      store.uploads.put(upload);
    } catch (error) {
      await rm(fileOf(upload), { force: true });
      throw error;
    }
    return storedUploadUrl(id);
  }

  return {
    folder,
    withDraft,
    inspect,
    keep,
    save: (bytes: Buffer, kind: UploadKind, purpose: Upload['purpose'], ownerId: UserId): Promise<string> =>
      withDraft(async (draft) => {
        await writeFile(draft, bytes);
        return keep(draft, kind, purpose, ownerId);
      }),
    /** The upload of this stored URL. Looked up in the store: a URL never becomes a path. */
    find: (storedUrl: string) => store.uploads.get(uploadPathOf(storedUrl) ?? ''),
    fileOf,
    /** Path of a scaled copy with at least this side length, if there is one; null for an unreadable picture. */
    async previewOf(upload: Readonly<Upload>, side: number): Promise<string | null> {
      const path = await previews.find(upload, fileOf(upload), side);
      // A preview can outlive the store, as stopping the server ends its making.
      if (!isClosed && !store.uploads.get(upload.id)) await previews.remove(upload);
      return path;
    },
    remove,
    close() {
      isClosed = true;
      previews.close();
      scale.close();
    },
  };
}

export type Uploads = ReturnType<typeof createUploads>;
