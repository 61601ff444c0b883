import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openDatabase } from './database.ts';

interface Pet {
  id: string;
  owner: string | null;
  toys: string[];
}

function openPets(path: string) {
  const database = openDatabase(path);
  const pets = database.collection<Pet, 'owner' | 'toy'>('pets', {
    owner: (pet) => pet.owner,
    toy: (pet) => pet.toys,
  });
  return { ...database, pets, lost: database.archive<Pet>('lost') };
}

const pet = (id: string, owner: string | null = 'sara', toys: string[] = []): Pet => ({ id, owner, toys });
const ids = (pets: Iterable<Pet>) => [...pets].map(({ id }) => id).join('');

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
  fail(() => {
    store.pets.put(pet('a', 'reza', ['rope']));
    store.pets.put(pet('d'));
    store.change(() => store.pets.put(pet('e')));
  });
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

test('an archive and a collection change together or not at all, and keep the same record apart', () => {
  store.pets.put(pet('a', 'reza'));
  const lose = (id: string) => {
    store.lost.put(pet(id));
    store.pets.delete(id);
    expect(store.lost.get(id)).toEqual(pet(id));
  };
  expect(() =>
    store.change(() => {
      lose('a');
      throw new Error('no');
    }),
  ).toThrow('no');
  expect([store.lost.get('a'), store.pets.get('a')]).toEqual([undefined, pet('a', 'reza')]);
  store.change(() => lose('a'));
  reopen();
  expect([store.lost.get('a'), store.pets.get('a')]).toEqual([pet('a'), undefined]);
  store.lost.delete('a');
  expect(store.lost.get('a')).toBeUndefined();
});

test('what the disk refuses did not happen', () => {
  store.pets.put(pet('a'));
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
  expect(store.hasForeignWrites()).toBe(false);
  other.pets.put(pet('b'));
  expect(store.hasForeignWrites()).toBe(true);
  store.pets.readAgain();
  expect(ids(store.pets.all())).toBe('ab');
  other.close();
});
