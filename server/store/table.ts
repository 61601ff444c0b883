import type Database from 'better-sqlite3';

export const parse = <T>(json: string): T => JSON.parse(json);

export const hasTable = (sqlite: Database.Database, name: string) =>
  sqlite.prepare("SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name = ?").get(name) !== undefined;

/** Every collection is a table of its own. `position` keeps the order in which the records came. */
export const tableSchema = (name: string) =>
  `CREATE TABLE IF NOT EXISTS "${name}" (position INTEGER PRIMARY KEY, id TEXT NOT NULL, json TEXT NOT NULL)`;

/** Separate, as a table that is filled at once gets it afterwards. */
export const idIndexSchema = (name: string) =>
  `CREATE UNIQUE INDEX IF NOT EXISTS "${name}.id" ON "${name}" (id)`;

/** So few that reading them takes less than a millisecond. */
const rowsAtOnce = 100;

/** Every row, in order. Reads a few at a time, so others may write between two steps. */
export function* readRows(sqlite: Database.Database, name: string) {
  const read = sqlite.prepare<[number, number], { position: number; json: string }>(
    `SELECT position, json FROM "${name}" WHERE position > ? ORDER BY position LIMIT ?`,
  );
  let rows = read.all(0, rowsAtOnce);
  while (rows.length > 0) {
    yield* rows;
    rows = read.all(rows.at(-1)?.position ?? 0, rowsAtOnce);
  }
}

export function createTable(sqlite: Database.Database, name: string) {
  sqlite.exec(`${tableSchema(name)}; ${idIndexSchema(name)}`);
  const readAll = sqlite.prepare<[], string>(`SELECT json FROM "${name}" ORDER BY position`).pluck();
  const write = sqlite.prepare<[string, string]>(
    `INSERT INTO "${name}" (id, json) VALUES (?, ?) ON CONFLICT (id) DO UPDATE SET json = excluded.json`,
  );
  const remove = sqlite.prepare<[string]>(`DELETE FROM "${name}" WHERE id = ?`);
  return {
    /** Oldest first. */
    readAll: () => readAll.iterate(),
    write: (id: string, json: string) => write.run(id, json),
    remove: (id: string) => remove.run(id),
  };
}
