import Database from 'better-sqlite3';
import { type Convert, type Migration, migrations, type OldRecord } from './migrations.ts';

/** Read and replaced at once, so that a long collection does not have to fit into memory. */
const recordsAtOnce = 1000;

/** Number of migrations that the database has been through. */
const reachedBy = (sqlite: Database.Database) => Number(sqlite.pragma('user_version', { simple: true }));

const isNew = (sqlite: Database.Database) => !sqlite.prepare('SELECT 1 FROM sqlite_schema').get();

function refuseNewer(sqlite: Database.Database, steps: readonly Migration[]) {
  if (reachedBy(sqlite) <= steps.length) return;
  throw new Error(
    `${sqlite.name} was written by a newer version of Nuvaro. Start that version, or choose another folder with --data.`,
  );
}

function converterOf(sqlite: Database.Database): Convert {
  const read = sqlite.prepare<[string, number, number], { position: number; json: string }>(
    'SELECT position, json FROM records WHERE collection = ? AND position > ? ORDER BY position LIMIT ?',
  );
  const write = sqlite.prepare('UPDATE records SET id = ?, json = ? WHERE position = ?');
  const remove = sqlite.prepare('DELETE FROM records WHERE position = ?');
  return (collection, replace) => {
    let rows = read.all(collection, 0, recordsAtOnce);
    while (rows.length > 0) {
      for (const { json, position } of rows) {
        const old: OldRecord = JSON.parse(json);
        const record = replace(old);
        if (record) write.run(record.id, JSON.stringify(record), position);
        else remove.run(position);
      }
      rows = read.all(collection, rows.at(-1)?.position ?? 0, recordsAtOnce);
    }
  };
}

/**
 * Brings the database of an earlier version up to date, whole or not at all. Only a server may call it, once it has locked
 * the folder.
 */
export function migrate(path: string, steps = migrations) {
  const sqlite = new Database(path);
  try {
    refuseNewer(sqlite, steps);
    const missing = steps.slice(reachedBy(sqlite));
    if (isNew(sqlite) || missing.length === 0) return;
    sqlite.transaction(() => {
      for (const step of missing) step(converterOf(sqlite));
      sqlite.pragma(`user_version = ${steps.length}`);
    })();
  } finally {
    sqlite.close();
  }
}

/** Throws unless the database is new or in the form that this version of the program reads and writes. */
export function requireMigrated(sqlite: Database.Database, steps = migrations) {
  refuseNewer(sqlite, steps);
  if (isNew(sqlite)) sqlite.pragma(`user_version = ${steps.length}`);
  if (reachedBy(sqlite) === steps.length) return;
  throw new Error(
    `${sqlite.name} was written by an earlier version of Nuvaro. Start this version's server first: it brings the data up to date.`,
  );
}
