import { existsSync, mkdirSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { basename, join } from 'node:path';
import type { Upload } from '../store/accounts.ts';
import { createPictureProcess } from './pictureProcess.ts';

/** Sizes that the client shows: faces in lists, and pictures in a chat. */
const formats = [
  { side: 160, quality: 70 },
  { side: 720, quality: 80 },
] as const;

/** Scaled copies of uploaded pictures, made on first request, one picture after another. */
export function createPreviews(folder: string) {
  mkdirSync(folder, { recursive: true });
  const painter = createPictureProcess('preview');
  const pending = new Map<string, Promise<void>>();
  const unreadable = new Set<string>();

  const pathOf = ({ id }: Upload, side: number) => join(folder, `${basename(id)}-${side}.webp`);

  async function make(upload: Readonly<Upload>, original: string) {
    const targets = formats.map((format) => ({ ...format, path: pathOf(upload, format.side) }));
    const outcome = await painter.ask(upload.ownerId, { original, targets });
    if (outcome !== 'done' && outcome !== 'failed') unreadable.add(upload.id);
    pending.delete(upload.id);
  }

  return {
    /** Path of the smallest copy with at least this side length, or of the largest one. */
    async find(upload: Readonly<Upload>, original: string, side: number): Promise<string | null> {
      const format = formats.find((candidate) => candidate.side >= side) ?? formats[1];
      const path = pathOf(upload, format.side);
      if (existsSync(path)) return path;
      if (unreadable.has(upload.id)) return null;
      const making = pending.get(upload.id) ?? make(upload, original);
      pending.set(upload.id, making);
      await making;
      return existsSync(path) ? path : null;
    },
    async remove(upload: Upload) {
      unreadable.delete(upload.id);
      await Promise.all(formats.map(({ side }) => rm(pathOf(upload, side), { force: true })));
    },
    close: painter.close,
  };
}
