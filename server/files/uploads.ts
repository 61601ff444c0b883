import { randomBytes } from 'node:crypto';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Refusal } from '../refusal.ts';
import type { Upload } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { findFileType, type UploadKind } from './fileType.ts';
import { storedUploadUrl, uploadPathOf } from './origin.ts';

const folders = { avatar: 'profile_upload', chat: 'chat_upload' };

/** The folder of the uploaded files and the records that say whose they are. */
export function createUploads(store: Store, dataFolder: string, now: () => number) {
  const folder = join(dataFolder, 'uploads');
  const fileOf = (upload: Upload) => join(folder, upload.id);

  async function remove(upload: Upload) {
    store.uploads.delete(upload.id);
    await rm(fileOf(upload), { force: true });
  }

  return {
    folder,
    /** Keeps the file under a name that nobody can guess and gives the address for records. */
    async save(
      bytes: Buffer,
      kind: UploadKind,
      purpose: Upload['purpose'],
      ownerId: string,
    ): Promise<string> {
      const type = findFileType(bytes);
      if (!type?.kinds.includes(kind)) throw new Refusal('این نوع فایل پشتیبانی نمی‌شود.');
      const id = `${folders[purpose]}/${randomBytes(16).toString('hex')}.${type.extension}`;
      const mime = kind === 'audio' ? type.mime.replace('video/', 'audio/') : type.mime;
      const upload: Upload = { id, ownerId, purpose, mime, createdAt: new Date(now()).toISOString() };
      await mkdir(dirname(fileOf(upload)), { recursive: true });
      await writeFile(fileOf(upload), bytes);
      store.uploads.put(upload);
      return storedUploadUrl(id);
    },
    /** The upload that this address in a record names; texts never become paths. */
    find: (storedUrl: string) => store.uploads.get(uploadPathOf(storedUrl) ?? ''),
    fileOf,
    remove,
  };
}

export type Uploads = ReturnType<typeof createUploads>;
