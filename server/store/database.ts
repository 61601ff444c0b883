import Database from 'better-sqlite3';
import {
  type Collection,
  createCollection,
  type IndexKeys,
  type Participant,
  type Stored,
} from './collection.ts';
import { createDiskCollection, type DiskCollection } from './diskCollection.ts';
import { requireMigrated } from './migrate.ts';
import { migrations } from './migrations.ts';
import { createTable } from './table.ts';

/**
 * Collections in one SQLite file, some of them also in memory. A change is in the file before `change` returns, so a
 * killed process loses nothing that it confirmed. The disk is flushed only at checkpoints: waiting for it at each commit
 * would stall every running match.
 */
export function openDatabase(path: string, steps = migrations) {
  const sqlite = new Database(path);
  try {
    requireMigrated(sqlite, steps);
  } catch (error) {
    sqlite.close();
    throw error;
  }
  sqlite.pragma('journal_mode = WAL');
  sqlite.pragma('synchronous = NORMAL');
  const begin = sqlite.prepare('BEGIN IMMEDIATE');
  const commit = sqlite.prepare('COMMIT');
  const rollback = sqlite.prepare('ROLLBACK');
  /** Collections in memory that the running transaction has changed. */
  const participants = new Set<Participant>();
  const join = (participant: Participant) => participants.add(participant);
  let isChanging = false;

  /**
   * Transaction: applies all writes of `work` or, when it throws or the disk fails, none. `work` must be synchronous. A
   * nested call joins the outer transaction.
   */
  function change<R>(work: () => R): R {
    if (isChanging) return work();
    isChanging = true;
    try {
      begin.run();
      const result = work();
      for (const participant of participants) participant.save();
      commit.run();
      for (const participant of participants) participant.settle();
      return result;
    } catch (error) {
      // SQLite itself has ended the transaction after some errors, such as a full disk.
      if (sqlite.inTransaction) rollback.run();
      for (const participant of participants) participant.undo();
      throw error;
    } finally {
      participants.clear();
      isChanging = false;
    }
  }

  /** Records that are all in memory, too: for those that are read all the time and do not grow with every day. */
  function collection<T extends Stored, Index extends string = never>(
    name: string,
    indexes: Record<Index, IndexKeys<T>>,
  ): Collection<T, Index> {
    return createCollection<T, Index>(createTable(sqlite, name), change, join, indexes);
  }

  /**
   * Records that stay in the file and are read when somebody asks for them. `timeOf` sorts those with the same key, in
   * milliseconds since the epoch. When it or the function of an index changes, that index needs a new name, see
   * `openDiskIndexes`.
   */
  function diskCollection<T extends Stored, Index extends string = never>(
    name: string,
    timeOf: (record: T) => number,
    indexes: Record<Index, IndexKeys<T>>,
  ): DiskCollection<T, Index> {
    return createDiskCollection<T, Index>(sqlite, name, change, timeOf, indexes);
  }

  let version = sqlite.pragma('data_version', { simple: true });

  /** Whether another process has written to the file since the last call. */
  function hasForeignWrites(): boolean {
    const before = version;
    version = sqlite.pragma('data_version', { simple: true });
    return version !== before;
  }

  return { change, collection, diskCollection, hasForeignWrites, close: () => sqlite.close() };
}
