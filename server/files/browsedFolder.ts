import { constants, createReadStream, lstatSync, openSync, realpathSync, unlinkSync } from 'node:fs';
import { lstat, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { Refusal } from '../refusal.ts';
import { contentTypeOf } from './contentType.ts';

interface BrowsedEntry {
  name: string;
  /** From the folder's root, joined by "/". */
  relativePath: string;
  type: 'directory' | 'image' | 'video' | 'file';
  size: number;
  modifiedAt: string;
}

const byName = new Intl.Collator('en', { numeric: true });
const missingCodes = new Set(['ENOENT', 'ENOTDIR', 'ENAMETOOLONG', 'ELOOP', 'EINVAL']);
const missing = () => new Refusal('این فایل یا پوشه وجود ندارد.', 404);

/** A file can be deleted at any moment, also between finding and opening it. */
export const refuseMissingFile = (error: unknown) =>
  error instanceof Error && 'code' in error && missingCodes.has(String(error.code)) ? missing() : error;

/** Backslashes separate folders on Windows. */
const isPlainName = (name: string) => !['', '.', '..'].includes(name) && !/[\\/\0]/.test(name);

function typeOf(name: string): BrowsedEntry['type'] {
  const kind = contentTypeOf(name).split('/', 1)[0];
  return kind === 'image' || kind === 'video' ? kind : 'file';
}

/**
 * A folder that is browsed by paths from outside. No path leads out of it, and no link is followed. Files are checked
 * and then opened or deleted without a pause, in which another request could replace them.
 */
export function browsedFolder(root: string) {
  function locate(path: string): string {
    const names = path === '' ? [] : path.split('/');
    if (!names.every(isPlainName)) throw new Refusal('Invalid request');
    const target = join(realpathSync(root), ...names);
    if (realpathSync(target) !== target) throw missing();
    return target;
  }

  function withFile<Result>(path: string, work: (target: string) => Result): Result {
    try {
      const target = locate(path);
      const stats = lstatSync(target);
      if (stats.isDirectory()) throw new Refusal('این مسیر یک پوشه است، نه فایل.');
      if (!stats.isFile()) throw missing();
      return work(target);
    } catch (error) {
      throw refuseMissingFile(error);
    }
  }

  async function readEntry(folder: string, path: string, name: string): Promise<BrowsedEntry | null> {
    // Null when it was deleted meanwhile.
    const stats = await lstat(join(folder, name)).catch(() => null);
    if (!stats?.isFile() && !stats?.isDirectory()) return null;
    return {
      name,
      relativePath: path ? `${path}/${name}` : name,
      type: stats.isDirectory() ? 'directory' : typeOf(name),
      size: stats.isDirectory() ? 0 : stats.size,
      modifiedAt: stats.mtime.toISOString(),
    };
  }

  return {
    /** Sorted by name; links and devices are left out. */
    async list(path: string): Promise<BrowsedEntry[]> {
      try {
        const folder = locate(path);
        const names = (await readdir(folder)).filter(isPlainName).sort(byName.compare);
        const entries: BrowsedEntry[] = [];
        // One file after the other, so that matches go on meanwhile.
        for (const name of names) {
          const entry = await readEntry(folder, path, name);
          if (entry) entries.push(entry);
        }
        return entries;
      } catch (error) {
        throw refuseMissingFile(error);
      }
    },
    read: (path: string) =>
      withFile(path, (target) => createReadStream(target, { fd: openSync(target, constants.O_RDONLY) })),
    /** Deletes one file, never a folder. */
    remove: (path: string) => withFile(path, unlinkSync),
  };
}
