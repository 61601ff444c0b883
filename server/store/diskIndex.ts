import type Database from 'better-sqlite3';
import { type IndexKeys, listKeys } from './collection.ts';
import { hasTable, parse, readRows } from './table.ts';

/** Where a record stands among those with the same key. */
interface Place {
  time: number;
  position: number;
}

interface Rule<T> {
  /** Holds the keys. */
  table: string;
  keysOf: IndexKeys<T>;
  timeOf: (record: T) => number;
}

/** Sorting more records takes so long that the terminal says why. */
const manyRecords = 200_000;

/** Each only once. */
const keysOf = <T>(rule: Rule<T>, record: T) => [...new Set(listKeys(rule.keysOf, record))];

/** Parses the records once for all indexes. Inserting the keys in order takes a tenth of the time. */
function build<T>(sqlite: Database.Database, collection: string, rules: readonly Rule<T>[]) {
  const count = Number(sqlite.prepare(`SELECT count(*) FROM "${collection}"`).pluck().get());
  if (count > manyRecords) console.log(`[server] Sorting ${count} records of ${collection} ...`);
  sqlite.exec('CREATE TEMP TABLE unsorted (index_table TEXT, key TEXT, time INTEGER, position INTEGER)');
  const insert = sqlite.prepare('INSERT INTO unsorted VALUES (?, ?, ?, ?)');
  for (const { json, position } of readRows(sqlite, collection)) {
    const record = parse<T>(json);
    for (const rule of rules) {
      for (const key of keysOf(rule, record)) insert.run(rule.table, key, rule.timeOf(record), position);
    }
  }
  for (const { table } of rules) {
    sqlite.exec(`CREATE TABLE "${table}" (
      key TEXT, time INTEGER, position INTEGER, PRIMARY KEY (key, time, position)
    ) WITHOUT ROWID`);
    const keys =
      'SELECT key, time, position FROM unsorted WHERE index_table = ? ORDER BY key, time, position';
    sqlite.prepare(`INSERT INTO "${table}" ${keys}`).run(table);
  }
  sqlite.exec('DROP TABLE unsorted');
}

function openIndex<T>(sqlite: Database.Database, collection: string, rule: Rule<T>) {
  const { table, timeOf } = rule;
  const add = sqlite.prepare(`INSERT INTO "${table}" VALUES (?, ?, ?)`);
  const remove = sqlite.prepare(`DELETE FROM "${table}" WHERE key = ? AND time = ? AND position = ?`);
  const count = sqlite.prepare<[string], number>(`SELECT count(*) FROM "${table}" WHERE key = ?`).pluck();
  const read = sqlite.prepare<[string, number, number, number], Place & { json: string }>(`
    SELECT time, position, json FROM "${table}" CROSS JOIN "${collection}" USING (position)
    WHERE key = ? AND (time, position) < (?, ?) ORDER BY time DESC, position DESC LIMIT ?`);

  return {
    count: (key: string) => count.get(key) ?? 0,
    /** The latest first; a negative limit reads all. */
    read: (key: string, before: Place, limit: number) => read.all(key, before.time, before.position, limit),
    remove(record: T, position: number) {
      for (const key of keysOf(rule, record)) remove.run(key, timeOf(record), position);
    },
    replace(old: T | null, record: T, position: number) {
      const [had, wanted] = [old ? keysOf(rule, old) : [], keysOf(rule, record)];
      const [from, to] = [old ? timeOf(old) : null, timeOf(record)];
      const hasMoved = from !== to;
      for (const key of had) if (hasMoved || !wanted.includes(key)) remove.run(key, from, position);
      for (const key of wanted) if (hasMoved || !had.includes(key)) add.run(key, to, position);
    },
  };
}

/**
 * Find records of a table by keys. The keys are rows of the database, made by the functions given here: when one of these
 * changes, its index needs another name, and is then built again from all records.
 */
export function openDiskIndexes<T>(
  sqlite: Database.Database,
  collection: string,
  timeOf: (record: T) => number,
  indexes: Record<string, IndexKeys<T>>,
) {
  const rules = Object.entries(indexes).map(
    ([name, keysOf]) => [name, { table: `${collection}.${name}`, keysOf, timeOf }] as const,
  );
  const missing = rules.map(([, rule]) => rule).filter(({ table }) => !hasTable(sqlite, table));
  if (missing.length > 0) sqlite.transaction(() => build(sqlite, collection, missing)).immediate();
  return new Map(rules.map(([name, rule]) => [name, openIndex(sqlite, collection, rule)]));
}
