/*
 * Draws a fixed set of pictures once and then writes copies of them under fresh random names, so
 * that a year of uploads costs little drawing while each upload still has its own file and its own
 * row in `uploads`.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { drawPicture } from '../crowdFiles.ts';
import { iso, nth } from '../crowdWords.ts';
import type { Rows } from './rows.ts';

const differentPictures = 36;

/** Uploaded pictures: each has its own file. */
export async function createPictures(dataFolder: string, rows: Rows) {
  const drawn = await Promise.all(
    Array.from({ length: differentPictures }, (_, index) => drawPicture(index * 10)),
  );
  for (const folder of ['chat_upload', 'profile_upload']) {
    // `writeFileSync` makes no folders, so both must exist before the first `save`.
    mkdirSync(join(dataFolder, 'uploads', folder), { recursive: true });
  }
  let saved = 0;
  return {
    /** Returns the picture's address. */
    save(ownerId: string, purpose: 'avatar' | 'chat', time: number): string {
      saved += 1;
      const folder = purpose === 'avatar' ? 'profile_upload' : 'chat_upload';
      // The folder is part of the id, so the row, the path on disk and the address all agree.
      const id = `${folder}/${randomBytes(16).toString('hex')}.png`;
      writeFileSync(join(dataFolder, 'uploads', id), nth(drawn, saved));
      rows.put('uploads', { id, ownerId, purpose, mime: 'image/png', createdAt: iso(time) });
      return `https://uploads.invalid/uploads/Nuvaro/${id}`;
    },
  };
}

export type Pictures = Awaited<ReturnType<typeof createPictures>>;
