import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { openDatabase } from './database.ts';
import { migrate } from './migrate.ts';
import type { Migration } from './migrations.ts';

interface Pet {
  id: string;
  toys?: string[];
}

const addToys: Migration = (convert) => convert('pets', (pet) => ({ ...pet, toys: [] }));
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

function readPets(steps: Migration[]) {
  const database = openDatabase(path, steps);
  const pets = [...database.collection<Pet>('pets', {}).all()];
  database.close();
  return pets;
}

test('each migration changes every record once, in order, and a new database needs none', () => {
  migrate(path, [addToys]);
  const steps = [addToys, giveBalls];
  for (const start of ['first', 'second']) {
    migrate(path, steps);
    const pets = readPets(steps);
    expect(pets, start).toHaveLength(2499);
    expect(pets.every(({ toys }) => toys?.join() === 'ball')).toBe(true);
    expect(pets.at(-1)?.id).toBe('pet 2500');
  }
  const fresh = join(folder, 'fresh.sqlite');
  openDatabase(fresh, steps).close();
  migrate(fresh, steps);
  openDatabase(fresh, steps).close();
});

test('a migration that fails leaves the database as it was', () => {
  const fail: Migration = () => {
    throw new Error('no');
  };
  expect(() => migrate(path, [addToys, fail])).toThrow('no');
  expect(readPets([])).toContainEqual({ id: 'pet 1' });
});

test('a database of another version is neither read nor changed', () => {
  expect(() => readPets([addToys])).toThrow('was written by an earlier version');
  migrate(path, [addToys]);
  expect(() => migrate(path, [])).toThrow('was written by a newer version');
  expect(() => readPets([])).toThrow('was written by a newer version');
  expect(readPets([addToys])).toContainEqual({ id: 'pet 1', toys: [] });
});
