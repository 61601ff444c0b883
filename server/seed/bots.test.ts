/*
 * Checks the seeding of bots against a real SQLite store and real picture files in a temporary
 * folder. One test interrupts the seeding and repeats it; the other mixes up pictures and lets
 * `renewFaces` sort them out. Each test gets its own folder and context, so neither sees the
 * other's bots.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createUploads } from '../files/uploads.ts';
import { userOrRefuse } from '../players/account.ts';
import type { User } from '../store/accounts.ts';
import { openStore } from '../store.ts';
import { renewFaces, seedBots } from './bots.ts';
import { seedGames } from './games.ts';

let folder: string;
let context: Parameters<typeof seedBots>[0];
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'nuvaro-seed-'));
  const store = openStore(join(folder, 'x.sqlite'));
  context = { store, uploads: createUploads(store, folder, Date.now), now: Date.now, random: Math.random };
  // The games have to exist first, because `seedBots` looks them up for the bots' scores.
  seedGames(store);
});
afterEach(() => {
  // Uploads and store are closed before the folder that holds their files is removed.
  context.uploads.close();
  context.store.close();
  rmSync(folder, { recursive: true });
});

test('a first start that was cut short leaves no few bots behind', async () => {
  const { store, uploads } = context;
  let saved = 0;
  // Saves five pictures for real and fails from the sixth on, in the middle of the pictures and
  // before any bot is created.
  const save: typeof uploads.save = async (...file) => {
    saved += 1;
    if (saved > 5) throw new Error('The disk is full.');
    return uploads.save(...file);
  };
  await expect(seedBots({ ...context, uploads: { ...uploads, save } })).rejects.toThrow('full');
  expect(store.users.size).toBe(0);
  await seedBots(context);
  expect(store.users.count('role', 'bot')).toBe(40);
});

test('bots of an earlier version get the picture of their name, unless staff have chosen another', async () => {
  const { store, uploads } = context;
  await seedBots(context);
  // Compares the bytes of the picture instead of its address, since `renewFaces` saves a picture
  // anew.
  const shownBy = ({ avatarUrl }: Readonly<User>) => {
    const upload = uploads.find(avatarUrl ?? '');
    return upload ? readFileSync(uploads.fileOf(upload)).toString('base64') : null;
  };
  const bots = [...store.users.find('role', 'bot')];
  const seeded = new Map(bots.map((bot) => [bot.id, shownBy(bot)]));
  // Forty different pictures are needed, or a swap of two could go unnoticed.
  expect(new Set(seeded.values()).size).toBe(40);

  const [first, second, edited] = bots;
  if (!first || !second || !edited) throw new Error('There are too few bots');
  // After the swap both bots show a seeded picture, but the other's.
  store.users.put({ ...first, avatarUrl: second.avatarUrl });
  store.users.put({ ...second, avatarUrl: first.avatarUrl });
  // These bytes match no seeded picture, which is how `renewFaces` recognises a choice of staff.
  const chosen = await uploads.save(Buffer.from('GIF89a chosen by staff'), 'image', 'avatar', edited.id);
  store.users.put({ ...edited, avatarUrl: chosen });
  await renewFaces(context);
  for (const { id } of bots) {
    const bot = userOrRefuse(store, id);
    if (id === edited.id) expect(bot.avatarUrl).toBe(chosen);
    else expect(shownBy(bot)).toBe(seeded.get(id));
  }
});
