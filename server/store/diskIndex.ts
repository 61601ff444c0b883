import type Database from 'better-sqlite3';
import type { IndexKeys } from './collection.ts';

interface Rules<T> {
  keysOf: IndexKeys<T>;
  timeOf: (record: T) => number;
  parse: (json: string) => T;
}

/** Where a record stands among those with the same key. */
interface Place {
  time: number;
  position: number;
}

/** Read at once while an index is built. */
const recordsAtOnce = 10_000;
/** Building an index for more records takes so long that the terminal says why. */
const manyRecords = 200_000;

/**
 * Finds records of a table by keys. The keys are rows of the database, made by the functions given here: when one of
 * these changes, the index needs another name, and is then built again from all records.
 */
export function openDiskIndex<T>(
  sqlite: Database.Database,
  collection: string,
  name: string,
  { keysOf, parse, timeOf }: Rules<T>,
) {
  const table = `"${collection}.${name}"`;
  const listKeys = (record: T) => [...new Set([keysOf(record) ?? []].flat())];

  /** Sorts the keys before it inserts them, which takes a tenth of the time. */
  function build() {
    const count = Number(sqlite.prepare(`SELECT count(*) FROM "${collection}"`).pluck().get());
    if (count > manyRecords) console.log(`[server] Sorting ${count} records of ${collection} by ${name} ...`);
    sqlite.exec(`
      CREATE TABLE ${table} (
        key TEXT, time INTEGER, position INTEGER, PRIMARY KEY (key, time, position)
      ) WITHOUT ROWID;
      CREATE TEMP TABLE unsorted (key TEXT, time INTEGER, position INTEGER)`);
    const read = sqlite.prepare<[number, number], { position: number; json: string }>(
      `SELECT position, json FROM "${collection}" WHERE position > ? ORDER BY position LIMIT ?`,
    );
    const insert = sqlite.prepare('INSERT INTO unsorted VALUES (?, ?, ?)');
    for (let rows = read.all(0, recordsAtOnce); rows.length > 0; ) {
      for (const { json, position } of rows) {
        const record = parse(json);
        for (const key of listKeys(record)) insert.run(key, timeOf(record), position);
      }
      rows = read.all(rows.at(-1)?.position ?? 0, recordsAtOnce);
    }
    sqlite.exec(`
      INSERT INTO ${table} SELECT * FROM unsorted ORDER BY key, time, position;
      DROP TABLE unsorted`);
  }
  const isBuilt = sqlite.prepare('SELECT 1 FROM sqlite_schema WHERE name = ?').get(`${collection}.${name}`);
  if (!isBuilt) sqlite.transaction(build).immediate();

  const add = sqlite.prepare(`INSERT INTO ${table} VALUES (?, ?, ?)`);
  const remove = sqlite.prepare(`DELETE FROM ${table} WHERE key = ? AND time = ? AND position = ?`);
  const count = sqlite.prepare<[string], number>(`SELECT count(*) FROM ${table} WHERE key = ?`).pluck();
  const read = sqlite.prepare<[string, number, number, number], Place & { json: string }>(`
    SELECT time, position, json FROM ${table} CROSS JOIN "${collection}" USING (position)
    WHERE key = ? AND (time, position) < (?, ?) ORDER BY time DESC, position DESC LIMIT ?`);

  return {
    count: (key: string) => count.get(key) ?? 0,
    /** The latest first; a negative limit reads all. */
    read: (key: string, before: Place, limit: number) => read.all(key, before.time, before.position, limit),
    remove(record: T, position: number) {
      for (const key of listKeys(record)) remove.run(key, timeOf(record), position);
    },
    replace(old: T | null, record: T, position: number) {
      const [had, wanted] = [old ? listKeys(old) : [], listKeys(record)];
      const [from, to] = [old ? timeOf(old) : null, timeOf(record)];
      const hasMoved = from !== to;
      for (const key of had) if (hasMoved || !wanted.includes(key)) remove.run(key, from, position);
      for (const key of wanted) if (hasMoved || !had.includes(key)) add.run(key, to, position);
    },
  };
}
