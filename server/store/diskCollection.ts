import type Database from 'better-sqlite3';
import type { IndexKeys, Stored } from './collection.ts';
import { openDiskIndexes } from './diskIndex.ts';
import { createTable, parse, readRows } from './table.ts';

/** Records that stay in the file and are read when somebody asks for them. */
export interface DiskCollection<T extends Stored, Index extends string = never> {
  /** Grows with every write, so a list made from the records is up to date while it stays the same. */
  readonly revision: number;
  get(id: T['id']): T | undefined;
  /** Every record, oldest first; for work that is seldom done. Reads a few at a time, like `fromLatest`. */
  all(): Iterable<T>;
  /** Records with this key, oldest first. */
  find(index: Index, key: string): T[];
  /** The latest records with this key that are older than `before`, oldest first. */
  latest(index: Index, key: string, limit: number, before?: number): T[];
  last(index: Index, key: string): T | undefined;
  /** Records with this key, the latest first. Reads a few at a time, so others may write between two steps. */
  fromLatest(index: Index, key: string): Iterable<T>;
  /** Length of `find`'s result. */
  count(index: Index, key: string): number;
  /** Adds the record, or replaces the one with its id. */
  put(record: T): T;
  delete(id: T['id']): void;
}

/** Read at once by `fromLatest`; takes less than a millisecond. */
const recordsInStep = 100;

export function createDiskCollection<T extends Stored, Index extends string>(
  sqlite: Database.Database,
  name: string,
  change: (work: () => void) => void,
  timeOf: (record: T) => number,
  keysOf: Record<Index, IndexKeys<T>>,
): DiskCollection<T, Index> {
  const table = createTable(sqlite, name);
  const read = sqlite
    .prepare<[string], [position: number, json: string]>(`SELECT position, json FROM "${name}" WHERE id = ?`)
    .raw();
  const indexes = openDiskIndexes(sqlite, name, timeOf, keysOf);
  let revision = 0;

  function indexNamed(index: Index) {
    const found = indexes.get(index);
    if (!found) throw new Error(`${name} has no index ${index}`);
    return found;
  }

  function remove(id: string) {
    const row = read.get(id);
    if (!row) return;
    const record = parse<T>(row[1]);
    revision += 1;
    for (const index of indexes.values()) index.remove(record, row[0]);
    table.remove(id);
  }

  function put(record: T) {
    const row = read.get(record.id);
    const replaced = row ? parse<T>(row[1]) : null;
    revision += 1;
    const { lastInsertRowid } = table.write(record.id, JSON.stringify(record));
    const position = row ? row[0] : Number(lastInsertRowid);
    for (const index of indexes.values()) index.replace(replaced, record, position);
  }

  const latest = (index: Index, key: string, limit: number, before = Number.POSITIVE_INFINITY) =>
    indexNamed(index)
      .read(key, { time: before, position: 0 }, limit)
      .map(({ json }) => parse<T>(json))
      .reverse();

  return {
    get revision() {
      return revision;
    },
    get(id) {
      const row = read.get(id);
      return row && parse<T>(row[1]);
    },
    *all() {
      for (const { json } of readRows(sqlite, name)) yield parse<T>(json);
    },
    find: (index, key) => latest(index, key, -1),
    latest,
    last: (index, key) => latest(index, key, 1)[0],
    *fromLatest(index, key) {
      const { read: readIndex } = indexNamed(index);
      let rows = readIndex(key, { time: Number.POSITIVE_INFINITY, position: 0 }, recordsInStep);
      while (rows.length > 0) {
        for (const { json } of rows) yield parse<T>(json);
        const last = rows.at(-1);
        rows = last && rows.length === recordsInStep ? readIndex(key, last, recordsInStep) : [];
      }
    },
    count: (index, key) => indexNamed(index).count(key),
    put(record) {
      change(() => put(record));
      return record;
    },
    delete: (id) => change(() => remove(id)),
  };
}
