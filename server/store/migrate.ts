import { statSync } from 'node:fs';
import Database from 'better-sqlite3';
import { type Convert, type Migration, migrations } from './migrations.ts';
import { hasTable, idIndexSchema, readRows, tableSchema } from './table.ts';

/** So few that they stay in SQLite's cache while each collection takes its own. */
const rowsInPart = 10_000;
/** A file of more bytes takes so long that the terminal says why. */
const largeFile = 200_000_000;
/** Kibibytes that SQLite may keep in memory meanwhile. */
const cacheSize = 64 * 1024;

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
  const listIndexes = sqlite
    .prepare<[string], string>("SELECT name FROM sqlite_schema WHERE type = 'table' AND name GLOB ?")
    .pluck();
  return (collection, replace) => {
    if (!hasTable(sqlite, collection)) return;
    const write = sqlite.prepare(`UPDATE "${collection}" SET id = ?, json = ? WHERE position = ?`);
    const remove = sqlite.prepare(`DELETE FROM "${collection}" WHERE position = ?`);
    for (const { json, position } of readRows(sqlite, collection)) {
      const record = replace(JSON.parse(json));
      if (record) write.run(record.id, JSON.stringify(record), position);
      else remove.run(position);
    }
    // Opening the collection builds its indexes again, from the new records.
    for (const index of listIndexes.all(`${collection}.*`)) sqlite.exec(`DROP TABLE "${index}"`);
  };
}

/**
 * Early versions kept all collections in one table. It is read once, in order, whatever its size. The file keeps the room
 * of it, which new records fill.
 */
function splitRecords(sqlite: Database.Database) {
  if (!hasTable(sqlite, 'records')) return;
  const part = 'FROM records NOT INDEXED WHERE position BETWEEN ? AND ?';
  const last = sqlite.prepare<[], number | null>('SELECT max(position) FROM records').pluck().get() ?? 0;
  const listNames = sqlite.prepare<[number, number], string>(`SELECT DISTINCT collection ${part}`).pluck();
  const names = new Set<string>();
  for (let from = 1; from <= last; from += rowsInPart) {
    const to = from + rowsInPart - 1;
    for (const name of listNames.all(from, to)) {
      if (!names.has(name)) sqlite.exec(tableSchema(name));
      names.add(name);
      const rows = `SELECT position, id, json ${part} AND collection = ?`;
      sqlite.prepare(`INSERT INTO "${name}" ${rows}`).run(from, to, name);
    }
  }
  for (const name of names) sqlite.exec(idIndexSchema(name));
  sqlite.exec('DROP TABLE records');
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
    if (statSync(path).size > largeFile) {
      console.log('[server] Bringing the data up to date, which takes minutes and as much room again ...');
    }
    // Unlike the log that the server writes, this journal leaves out what is new: half the writing, half the room.
    sqlite.pragma('journal_mode = DELETE');
    sqlite.pragma(`cache_size = -${cacheSize}`);
    sqlite.transaction(() => {
      splitRecords(sqlite);
      for (const step of missing) step(converterOf(sqlite), sqlite);
      sqlite.pragma(`user_version = ${steps.length}`);
    })();
  } catch (error) {
    // After a full disk, only the next read takes back what is in the file already.
    reachedBy(sqlite);
    throw error;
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
