import Database from 'better-sqlite3';

export interface Row {
  id: string;
}

/**
 * The records of this folder have the form that the server stored after so many of its migrations, and they keep it: later
 * migrations bring them up to date like the data of a real server. So they use neither the types of `store/` nor code that
 * makes today's records.
 */
const migrationsDone = 4;

const schema = `
  CREATE TABLE records (
    position INTEGER PRIMARY KEY,
    collection TEXT NOT NULL,
    id TEXT NOT NULL,
    json TEXT NOT NULL,
    UNIQUE (collection, id)
  )`;

/** A new database file. Nothing protects it before `finish`, which makes writing several times as fast. */
export function createRows(path: string) {
  const sqlite = new Database(path);
  sqlite.pragma('journal_mode = OFF');
  sqlite.pragma('synchronous = OFF');
  // In KiB: ids are random, so each row goes to another page of their index.
  sqlite.pragma('cache_size = -400000');
  sqlite.pragma(`user_version = ${migrationsDone}`);
  sqlite.exec(schema);
  sqlite.exec('BEGIN');
  const write = sqlite.prepare(
    `INSERT INTO records (collection, id, json) VALUES (?, ?, ?)
     ON CONFLICT (collection, id) DO UPDATE SET json = excluded.json`,
  );
  const replace = sqlite.prepare('UPDATE records SET json = ? WHERE position = ?');
  const remove = sqlite.prepare('DELETE FROM records WHERE position = ?');
  const changing: { position: number; record: Row }[] = [];

  /** Returns the position of a new record. */
  const put = <Added extends Row>(collection: string, record: Added) =>
    Number(write.run(collection, record.id, JSON.stringify(record)).lastInsertRowid);

  return {
    put,
    /** Adds a record that changes until the last day. */
    keep<Kept extends Row>(collection: string, record: Kept): Kept {
      changing.push({ position: put(collection, record), record });
      return record;
    },
    replace: <Changed extends Row>(position: number, record: Changed) =>
      replace.run(JSON.stringify(record), position),
    remove: (position: number) => remove.run(position),
    /** Returns the number of records. */
    finish(): number {
      for (const { position, record } of changing) replace.run(JSON.stringify(record), position);
      sqlite.exec('COMMIT');
      const count = Number(sqlite.prepare('SELECT count(*) FROM records').pluck().get());
      sqlite.pragma('journal_mode = WAL');
      sqlite.close();
      return count;
    },
  };
}

export type Rows = ReturnType<typeof createRows>;
