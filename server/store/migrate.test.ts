/*
 * Runs `migrate` with small made-up steps on real SQLite files and reads the results back through
 * `openDatabase`. Each test gets a fresh folder with 2500 pets at version 0, the number of steps
 * the file has been through. The tests cover order and single application, the split of the early
 * `records` table, rebuilt indexes, and what remains after an error, a full disk or a kill.
 */
import { copyFileSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openDatabase } from './database.ts';
import { migrate } from './migrate.ts';
import type { Migration } from './migrations.ts';

interface Pet {
  id: string;
  toys?: string[];
}

const addToys: Migration = (convert) => convert('pets', (pet) => ({ ...pet, toys: [] }));
/**
 * Depends on `addToys` having run, as spreading missing toys would throw. Returning null for `pet
 * 7` removes it, which is why 2499 pets remain of 2500.
 */
const giveBalls: Migration = (convert) =>
  convert('pets', (pet) => (pet.id === 'pet 7' ? null : { ...pet, toys: [...(pet.toys as []), 'ball'] }));

let folder: string;
let path: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'nuvaro-migrate-'));
  path = join(folder, 'pets.sqlite');
  const database = openDatabase(path, []);
  const pets = database.collection<Pet>('pets', {});
  database.change(() => {
    for (let number = 1; number <= 2500; number += 1) pets.put({ id: `pet ${number}` });
  });
  database.close();
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * `steps` must be as many as the file has been through, or opening it throws.
 */
function readPets(steps: Migration[]) {
  const database = openDatabase(path, steps);
  const pets = [...database.collection<Pet>('pets', {}).all()];
  database.close();
  return pets;
}

test('each migration changes every record once, in order, and a new database needs none', () => {
  migrate(path, [addToys]);
  const steps = [addToys, giveBalls];
  // The first round applies only `giveBalls`, since `addToys` is counted already; the second finds
  // nothing missing. A repeated `giveBalls` would show as "ball,ball".
  for (const start of ['first', 'second']) {
    migrate(path, steps);
    const pets = readPets(steps);
    expect(pets, start).toHaveLength(2499);
    expect(pets.every(({ toys }) => toys?.join() === 'ball')).toBe(true);
    expect(pets.at(-1)?.id).toBe('pet 2500');
  }
  const fresh = join(folder, 'fresh.sqlite');
  // Opening a new file marks it with version 2 at once, so `migrate` has nothing to do.
  openDatabase(fresh, steps).close();
  migrate(fresh, steps);
  openDatabase(fresh, steps).close();
});

test('the one table of early versions is split in order, and stays whole if a migration fails', () => {
  const earlier = join(folder, 'earlier.sqlite');
  const database = new Database(earlier);
  // Positions rise while ids fall: number 30000 gets position 10000 and number 1 gets 39999, so
  // rows read in order of id would be noticed. Leaving out 5000 to 20000 frees positions 20000 to
  // 35000, so one whole part of `splitRecords`, 20001 to 30000, is empty. Multiples of 3 become
  // toys, the others pets.
  database.exec(`
    CREATE TABLE records (position INTEGER PRIMARY KEY, collection TEXT NOT NULL, id TEXT NOT NULL,
      json TEXT NOT NULL, UNIQUE (collection, id));
    WITH numbers AS (SELECT 30000 AS number UNION ALL SELECT number - 1 FROM numbers WHERE number > 1)
    INSERT INTO records SELECT 40000 - number, iif(number % 3, 'pets', 'toys'), number, json_object('id', '' || number)
    FROM numbers WHERE number NOT BETWEEN 5000 AND 20000`);
  database.close();
  const fail: Migration = () => {
    throw new Error('no');
  };
  // The split comes before the steps, so `records` is already dropped when `fail` throws. The next
  // call can only succeed if the rollback has brought it back.
  expect(() => migrate(earlier, [addToys, fail])).toThrow('no');
  migrate(earlier, [addToys]);
  const { close, collection } = openDatabase(earlier, [addToys]);
  const numbers = Array.from({ length: 30_000 }, (_, index) => 30_000 - index);
  const kept = numbers.filter((number) => number < 5000 || number > 20_000);
  expect([...collection<Pet>('pets', {}).all()]).toEqual(
    kept.filter((number) => number % 3 > 0).map((number) => ({ id: String(number), toys: [] })),
  );
  expect([...collection<Pet>('toys', {}).all()].map(({ id }) => Number(id))).toEqual(
    kept.filter((number) => number % 3 === 0),
  );
  close();
});

test('records on disk are found by what a migration has made of them', () => {
  const countWithToys = (steps: Migration[]) => {
    const { close, diskCollection } = openDatabase(path, steps);
    const pets = diskCollection<Pet, 'toy'>('pets', () => 0, { toy: ({ toys }) => toys ?? null });
    const count = pets.count('toy', 'ball');
    close();
    return count;
  };
  // This first count also opens the collection with its index while the records have no toys, so
  // the later count would stay 0 if the migration left old index entries in use.
  expect(countWithToys([])).toBe(0);
  migrate(path, [addToys, giveBalls]);
  expect(countWithToys([addToys, giveBalls])).toBe(2499);
});

test('a migration that fails leaves the database as it was, also on a full disk', () => {
  const fail: Migration = () => {
    throw new Error('no');
  };
  // SQLite does not set this limit below the present size, so the file just cannot grow, and the
  // longer records of `addToys` no longer fit.
  const fillDisk: Migration = (_, sqlite) => sqlite.pragma('max_page_count = 1');
  const before = readFileSync(path);
  expect(() => migrate(path, [addToys, fail])).toThrow('no');
  expect(() => migrate(path, [fillDisk, addToys])).toThrow('disk is full');
  expect(readFileSync(path).length).toBe(before.length);
  expect(readPets([])).toContainEqual({ id: 'pet 1' });
});

test('a server that is killed during a migration has lost nothing and starts it anew', () => {
  const killed = join(folder, 'killed.sqlite');
  // With a cache of one page, SQLite has to write changed pages to the file before the commit.
  const writeAtOnce: Migration = (_, sqlite) => sqlite.pragma('cache_size = 1');
  // Copies the file and its rollback journal in the middle of the transaction, as a kill would
  // leave them. SQLite finds a journal by its name, so the copy needs the same suffix to be rolled
  // back when it is next opened.
  const keepFiles: Migration = () => {
    for (const part of ['', '-journal']) copyFileSync(path + part, killed + part);
  };
  const before = readFileSync(path);
  migrate(path, [writeAtOnce, addToys, keepFiles]);
  // Proves that uncommitted pages had reached the file; otherwise there would be nothing to roll
  // back.
  expect(readFileSync(killed).length).toBeGreaterThan(before.length);
  migrate(killed, [addToys, giveBalls]);
  const { close, collection } = openDatabase(killed, [addToys, giveBalls]);
  expect([...collection<Pet>('pets', {}).all()].filter(({ toys }) => toys?.join() === 'ball')).toHaveLength(
    2499,
  );
  close();
});

test('a database of another version is neither read nor changed', () => {
  expect(() => readPets([addToys])).toThrow('was written by an earlier version');
  migrate(path, [addToys]);
  expect(() => migrate(path, [])).toThrow('was written by a newer version');
  expect(() => readPets([])).toThrow('was written by a newer version');
  // The refused calls must have left version 1 and its records alone.
  expect(readPets([addToys])).toContainEqual({ id: 'pet 1', toys: [] });
});
