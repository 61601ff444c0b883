import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { createUploads } from '../files/uploads.ts';
import { openStore } from '../store.ts';
import { seedBots } from './bots.ts';
import { seedGames } from './games.ts';

test('a first start that was cut short leaves no few bots behind', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-seed-'));
  const store = openStore(join(folder, 'x.sqlite'));
  const uploads = createUploads(store, folder, Date.now);
  const context = { store, uploads, now: Date.now, random: Math.random };
  seedGames(store);
  let saved = 0;
  const save: typeof uploads.save = async (...file) => {
    saved += 1;
    if (saved > 5) throw new Error('The disk is full.');
    return uploads.save(...file);
  };
  await expect(seedBots({ ...context, uploads: { ...uploads, save } })).rejects.toThrow('full');
  expect(store.users.size).toBe(0);
  await seedBots(context);
  expect(store.users.count('role', 'bot')).toBe(40);
  store.close();
  rmSync(folder, { recursive: true });
});
