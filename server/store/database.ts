import Database from 'better-sqlite3';
import { type Archive, createArchive } from './archive.ts';
import {
  type Collection,
  createCollection,
  type IndexKeys,
  type Participant,
  type Stored,
} from './collection.ts';
import { requireMigrated } from './migrate.ts';
import { migrations } from './migrations.ts';

const schema = `
  CREATE TABLE IF NOT EXISTS records (
    position INTEGER PRIMARY KEY,
    collection TEXT NOT NULL,
    id TEXT NOT NULL,
    json TEXT NOT NULL,
    UNIQUE (collection, id)
  )`;

/**
 * Collections held in memory and written through to one SQLite file. A change is in the file before `change` returns,
 * so a killed process loses nothing that it confirmed. The disk is flushed only at checkpoints: waiting for it at each
 * commit would stall every running match.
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
  sqlite.exec(schema);
  const readAll = sqlite.prepare('SELECT json FROM records WHERE collection = ? ORDER BY position').pluck();
  const read = sqlite.prepare('SELECT json FROM records WHERE collection = ? AND id = ?').pluck();
  const write = sqlite.prepare(
    `INSERT INTO records (collection, id, json) VALUES (?, ?, ?)
     ON CONFLICT (collection, id) DO UPDATE SET json = excluded.json`,
  );
  const remove = sqlite.prepare('DELETE FROM records WHERE collection = ? AND id = ?');
  /** Collections that the running transaction has changed. */
  const participants = new Set<Participant>();
  const join = (participant: Participant) => participants.add(participant);
  const save = sqlite.transaction(() => {
    for (const participant of participants) participant.save();
  });
  let isChanging = false;

  /**
   * Transaction: applies all writes of `work` or, when it throws or the disk fails, none. `work` must be synchronous. A
   * nested call joins the outer transaction.
   */
  function change<R>(work: () => R): R {
    if (isChanging) return work();
    isChanging = true;
    try {
      const result = work();
      save();
      for (const participant of participants) participant.settle();
      return result;
    } catch (error) {
      for (const participant of participants) participant.undo();
      throw error;
    } finally {
      participants.clear();
      isChanging = false;
    }
  }

  function collection<T extends Stored, Index extends string = never>(
    name: string,
    indexes: Record<Index, IndexKeys<T>>,
  ): Collection<T, Index> {
    const rows = {
      readAll: () => readAll.iterate(name) as IterableIterator<string>,
      write: (id: string, json: string) => write.run(name, id, json),
      remove: (id: string) => remove.run(name, id),
    };
    return createCollection<T, Index>(rows, change, join, indexes);
  }

  function archive<T extends Stored>(name: string): Archive<T> {
    const rows = {
      read: (id: string) => read.get(name, id) as string | undefined,
      write: (id: string, json: string) => write.run(name, id, json),
      remove: (id: string) => remove.run(name, id),
    };
    return createArchive<T>(rows, change, join);
  }

  let version = sqlite.pragma('data_version', { simple: true });

  /** Whether another process has written to the file since the last call. */
  function hasForeignWrites(): boolean {
    const before = version;
    version = sqlite.pragma('data_version', { simple: true });
    return version !== before;
  }

  return { archive, change, collection, hasForeignWrites, close: () => sqlite.close() };
}
