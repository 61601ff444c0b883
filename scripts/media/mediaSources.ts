/*
 * Walks the asset and game folders and returns the paths that the naming, grouping and packing
 * steps use as keys, with forward slashes on Windows too.
 */
import { existsSync, readdirSync } from 'node:fs';
import { join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

/**
 * Ends with a slash, as the URL does, so paths are appended to it directly.
 */
export const projectRoot = fileURLToPath(new URL('../../', import.meta.url));

/** Paths of all files that are packed for the client, relative to the project. */
export function mediaSources(): string[] {
  // A missing folder counts as empty. Sorting matters because the order of the sources sets the
  // offsets in a bundle, and with them the bundle's hash.
  return ['src/assets', 'src/features/game']
    .filter((folder) => existsSync(projectRoot + folder))
    .flatMap((folder) => readdirSync(projectRoot + folder, { recursive: true, withFileTypes: true }))
    .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
    .map((entry) => relative(projectRoot, join(entry.parentPath, entry.name)).replaceAll('\\', '/'))
    .filter((path) => /^src\/(assets|features\/game\/[^/]+\/download)\//.test(path))
    .sort();
}
