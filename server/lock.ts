import { join } from 'node:path';
import Database from 'better-sqlite3';

/**
 * Two servers on one folder would overwrite each other's records. The operating system releases the lock when the
 * process dies.
 */
export function lockFolder(dataFolder: string): () => void {
  const lock = new Database(join(dataFolder, 'running.lock'), { timeout: 0 });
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
