import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { databasePath } from './store.ts';

const lockPath = (dataFolder: string) => join(dataFolder, 'running.lock');

/** Makes the folder where it is missing. Files that another user's server has left there may not be writable either. */
export function openFolder(dataFolder: string) {
  try {
    mkdirSync(dataFolder, { recursive: true, mode: 0o700 });
    for (const path of [dataFolder, lockPath(dataFolder), databasePath(dataFolder)]) {
      if (existsSync(path)) accessSync(path, constants.W_OK);
    }
  } catch (error) {
    const reason = error instanceof Error ? error.message : error;
    throw new Error(
      `The data folder ${dataFolder} cannot be written (${reason}). Choose another one with --data.`,
    );
  }
}

/**
 * Two servers on one folder would overwrite each other's records. The operating system releases the lock when the
 * process dies.
 */
export function lockFolder(dataFolder: string): () => void {
  const lock = new Database(lockPath(dataFolder), { timeout: 0 });
  try {
    lock.pragma('locking_mode = EXCLUSIVE');
    lock.exec('BEGIN EXCLUSIVE');
  } catch {
    lock.close();
    throw new Error(
      `Another server is running on ${dataFolder}. Stop it, or choose another folder with --data.`,
    );
  }
  return () => lock.close();
}
