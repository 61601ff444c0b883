import { cpSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** A folder for one run, which deletes it: new, or a copy of the data of another server, which must not run meanwhile. */
export function createDataFolder(source: string | undefined): string {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-bench-'));
  if (source) cpSync(source, folder, { recursive: true });
  return folder;
}
