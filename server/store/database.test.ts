/*
 * Checks the store on real SQLite files, with records held in memory (`pets`) and records that
 * stay on disk (`visits`). Each test gets a store in a folder of its own through the shared
 * `store` variable. Several tests run the same expectations twice, first on the store that made
 * the changes and then after `reopen`, which covers both the live state and the content of the
 * file. Others let a change fail in its work, on the disk or while saving, and expect the former
 * state.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Stored } from './collection.ts';
import { openDatabase } from './database.ts';

interface Pet {
  id: string;
  owner: string | null;
  toys: string[];
}

interface Visit {
  id: string;
  at: number;
  pets: string[];
}

/**
 * Each call makes a connection and a memory of its own, so a second call with the same path
 * behaves like another process.
 */
function openPets(path: string) {
  const database = openDatabase(path);
  const pets = database.collection<Pet, 'owner' | 'toy'>('pets', {
    owner: (pet) => pet.owner,
    toy: (pet) => pet.toys,
  });
  const visits = database.diskCollection<Visit, 'pet'>('visits', ({ at }) => at, { pet: ({ pets }) => pets });
  return { ...database, pets, visits };
}

const pet = (id: string, owner: string | null = 'sara', toys: string[] = []): Pet => ({ id, owner, toys });
const visit = (id: string, at: number, ...pets: string[]): Visit => ({ id, at, pets });
/**
 * Joins the ids to one string, so a single comparison covers both which records came back and in
 * what order.
 */
const ids = (records: Iterable<Stored>) => [...records].map(({ id }) => id).join('');

let folder: string;
let store: ReturnType<typeof openPets>;
const reopen = () => {
  store.close();
  store = openPets(join(folder, 'pets.sqlite'));
};

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'nuvaro-store-'));
  store = openPets(join(folder, 'pets.sqlite'));
});
afterEach(() => {
  store.close();
  rmSync(folder, { recursive: true });
});

test('records are found by every key, in the order in which they came, also after a restart', () => {
  store.pets.put(pet('a', 'sara', ['ball', 'rope']));
  store.pets.put(pet('b', 'reza', ['ball']));
  store.pets.put(pet('c', null));
  store.pets.put(pet('d', 'sara', ['rope']));
  store.pets.put(pet('a', 'reza', ['rope']));
  store.pets.delete('b');
  for (const check of ['before', 'after'] as const) {
    if (check === 'after') reopen();
    expect(ids(store.pets.all())).toBe('acd');
    expect(ids(store.pets.find('owner', 'sara'))).toBe('d');
    expect(ids(store.pets.find('owner', 'reza'))).toBe('a');
    expect(ids(store.pets.find('toy', 'rope'))).toBe('ad');
    expect(store.pets.count('toy', 'ball')).toBe(0);
    expect(store.pets.first('owner', 'nobody')).toBeUndefined();
  }
});

test('the last record of a key follows every change', () => {
  // The steps build on each other. After the first one the key holds a bare record, after the
  // second a map. When `b` is deleted the map is empty and the key is dropped, so the last step
  // starts with a bare record again. Replacing `a` in the third step does not move it behind `b`.
  const steps: [() => void, string | undefined][] = [
    [() => store.pets.put(pet('a')), 'a'],
    [() => store.pets.put(pet('b')), 'b'],
    [() => store.pets.put(pet('a', 'sara', ['ball'])), 'b'],
    [() => store.pets.put(pet('c')), 'c'],
    [() => store.pets.put(pet('c', 'sara', ['rope'])), 'c'],
    [() => store.pets.put(pet('c', 'reza')), 'b'],
    [() => store.pets.delete('a'), 'b'],
    [() => store.pets.delete('b'), undefined],
    [() => store.pets.put(pet('c')), 'c'],
  ];
  for (const [change, last] of steps) {
    change();
    expect(store.pets.last('owner', 'sara')?.id).toBe(last);
    expect(store.pets.last('owner', 'sara')).toBe(store.pets.find('owner', 'sara').at(-1));
  }
});

test('a change that fails leaves no trace, in memory or in the file', () => {
  store.pets.put(pet('a', 'sara', ['ball']));
  store.pets.put(pet('b'));
  store.pets.put(pet('c'));
  const fail = (work: () => void) =>
    expect(() =>
      store.change(() => {
        work();
        throw new Error('no');
      }),
    ).toThrow('no');
  // No earlier record is deleted here, so undoing goes record by record: `a` gets its former
  // value, `d` and `e` are taken out. The nested `change` has joined the outer one and fails with
  // it.
  fail(() => {
    store.pets.put(pet('a', 'reza', ['rope']));
    store.pets.put(pet('d'));
    store.change(() => store.pets.put(pet('e')));
  });
  // `a` is still missing when the error comes, so this time undoing reads all records from the
  // file again.
  fail(() => {
    store.pets.delete('a');
    store.pets.delete('b');
    store.pets.put(pet('b', 'reza'));
  });
  for (const check of ['before', 'after'] as const) {
    if (check === 'after') reopen();
    expect(ids(store.pets.find('owner', 'sara'))).toBe('abc');
    expect(ids(store.pets.find('toy', 'ball'))).toBe('a');
    expect(store.pets.count('owner', 'reza')).toBe(0);
    expect(store.pets.size).toBe(3);
  }
});

test('records on disk are found by every key, sorted by time, also after a restart', () => {
  store.visits.put(visit('a', 30, 'rex'));
  store.visits.put(visit('b', 10, 'rex', 'tom'));
  // A key given twice is stored once, or the primary key of the index would refuse the second row.
  // `rex` therefore counts 5 records.
  store.visits.put(visit('c', 20, 'rex', 'rex'));
  store.visits.put(visit('d', 20, 'rex'));
  store.visits.put(visit('e', 40, 'tom'));
  store.visits.put(visit('a', 15, 'rex'));
  store.visits.put(visit('e', 40, 'rex'));
  store.visits.put(visit('f', 50, 'rex'));
  store.visits.delete('f');
  for (const check of ['before', 'after'] as const) {
    if (check === 'after') reopen();
    const { visits } = store;
    expect(ids(visits.all())).toBe('abcde');
    expect(ids(visits.find('pet', 'rex'))).toBe('bacde');
    expect(ids(visits.find('pet', 'tom'))).toBe('b');
    expect(ids(visits.latest('pet', 'rex', 2))).toBe('de');
    // The bound is time 20 with position 0, so `c` and `d`, both at 20, are left out, and `b` at
    // 10 and `a` at 15 remain.
    expect(ids(visits.latest('pet', 'rex', 2, 20))).toBe('ba');
    expect(visits.last('pet', 'rex')).toEqual(visit('e', 40, 'rex'));
    expect([visits.count('pet', 'rex'), visits.count('pet', 'nobody')]).toEqual([5, 0]);
    expect([visits.get('a')?.at, visits.get('f')]).toEqual([15, undefined]);
  }
});

test('a long list is read step by step, while others write', () => {
  const numbers = Array.from({ length: 250 }, (_, index) => index);
  store.change(() => {
    // Up to eight neighbours share a time: 144 to 151 all give 18. The first steps of 100 end at
    // 150 and at 50, inside such groups, so going on correctly takes the position as well as the
    // time.
    for (const number of numbers) store.visits.put(visit(String(number), number >> 3, 'rex'));
  });
  const seen: number[] = [];
  for (const { id } of store.visits.fromLatest('pet', 'rex')) {
    // Works because each step is read completely before its records are handed out, and the next
    // one starts from the time and position of the last row, even if that row is gone.
    store.visits.delete(id);
    seen.push(Number(id));
  }
  expect(seen).toEqual(numbers.toReversed());
  expect(ids(store.visits.all())).toBe('');
});

test('a new index finds the records that were there before', () => {
  store.visits.put(visit('a', 2, 'rex'));
  store.visits.put(visit('b', 1, 'rex'));
  // `beforeEach` opened `visits` with the index `pet` only, so the table for `day` is missing and
  // is built from the rows already there.
  const byDay = store.diskCollection<Visit, 'day'>('visits', ({ at }) => at, { day: () => 'monday' });
  expect(ids(byDay.find('day', 'monday'))).toBe('ba');
});

test('records in memory and on disk change together or not at all', () => {
  store.pets.put(pet('rex'));
  store.visits.put(visit('a', 1, 'rex'));
  const letGo = () => {
    store.visits.put(visit('a', 2, 'tom'));
    store.visits.put(visit('b', 3, 'rex'));
    store.pets.delete('rex');
    // What has changed already is seen at once.
    expect([ids(store.visits.find('pet', 'rex')), ids(store.visits.find('pet', 'tom'))]).toEqual(['b', 'a']);
  };
  expect(() =>
    store.change(() => {
      letGo();
      throw new Error('no');
    }),
  ).toThrow('no');
  expect([ids(store.pets.all()), ids(store.visits.find('pet', 'rex'))]).toEqual(['rex', 'a']);
  expect(store.visits.get('a')).toEqual(visit('a', 1, 'rex'));
  store.change(letGo);
  reopen();
  expect([ids(store.pets.all()), ids(store.visits.find('pet', 'rex'))]).toEqual(['', 'b']);
});

test('an error of the disk in the middle of a change undoes all of it, and the next one succeeds', () => {
  store.pets.put(pet('rex'));
  // Like a full disk, this ends the transaction at once.
  const disk = new Database(join(folder, 'pets.sqlite'));
  // `RAISE(ROLLBACK)` ends the transaction inside SQLite, so `change` finds none open and must not
  // run `ROLLBACK` itself, yet the pets in memory still have to be undone.
  disk.exec(`CREATE TRIGGER fill BEFORE INSERT ON visits WHEN new.id = 'b'
    BEGIN SELECT RAISE(ROLLBACK, 'disk is full'); END`);
  disk.close();
  const comeAgain = (id: string) => () => {
    store.pets.put(pet('rex', 'reza'));
    store.visits.put(visit('a', 1, 'rex'));
    store.visits.put(visit(id, 2, 'rex'));
  };
  expect(() => store.change(comeAgain('b'))).toThrow('disk is full');
  expect([store.pets.get('rex')?.owner, ids(store.visits.all())]).toEqual(['sara', '']);
  store.change(comeAgain('c'));
  reopen();
  expect([store.pets.get('rex')?.owner, ids(store.visits.all())]).toEqual(['reza', 'ac']);
});

test('what the disk refuses did not happen', () => {
  store.pets.put(pet('a'));
  // The record is already in memory when `JSON.stringify` throws in `save`, so this covers a
  // failure after the work itself has succeeded.
  const unwritable = {
    ...pet('a', 'reza'),
    toJSON() {
      throw new Error('cannot be written');
    },
  };
  expect(() => store.pets.put(unwritable)).toThrow('cannot be written');
  expect(store.pets.get('a')?.owner).toBe('sara');
});

test('writes of another process are noticed and taken over', () => {
  const other = openPets(join(folder, 'pets.sqlite'));
  expect(store.hasForeignWrites()).toBe(false);
  store.pets.put(pet('a'));
  // SQLite's `data_version` changes only when another connection commits, so the store's own
  // writes do not count.
  expect(store.hasForeignWrites()).toBe(false);
  other.pets.put(pet('b'));
  expect(store.hasForeignWrites()).toBe(true);
  store.pets.readAgain();
  expect(ids(store.pets.all())).toBe('ab');
  other.close();
});
