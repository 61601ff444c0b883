import { readdir, readFile } from 'node:fs/promises';
import { basename } from 'node:path';

const folder = new URL('faces/', import.meta.url);

/** Pictures of the seeded accounts, by file name without its extension. */
export async function readFaces(): Promise<Map<string, Buffer>> {
  const names = (await readdir(folder)).filter((name) => name.endsWith('.jpg'));
  const read = async (name: string) =>
    [basename(name, '.jpg'), await readFile(new URL(name, folder))] as const;
  return new Map(await Promise.all(names.map(read)));
}
