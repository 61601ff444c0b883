/*
 * Runs the real migrations on small databases in the form of earlier versions. Each test opens a
 * new file with only the first few `migrations`, which marks these as done, puts old records into
 * it and lets `migrate` apply the rest. The slice therefore decides which migration runs first on
 * the records.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readResults } from '../players/results.ts';
import { openStore } from '../store.ts';
import { openDatabase } from './database.ts';
import { migrate } from './migrate.ts';
import { migrations, type OldRecord } from './migrations.ts';

interface OldSession {
  id: string;
  parentId: string | null;
  ended: string | null;
}

test('sessions end whose parents have ended, and no others', () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-migrations-'));
  const path = join(folder, 'old.sqlite');
  // One migration counts as done, so `endOrphanedSessions` is the next to run.
  const old = openDatabase(path, migrations.slice(0, 1));
  const sessions = old.collection<OldSession>('sessions', {});
  sessions.put({ id: 'staff', parentId: null, ended: 'revoked' });
  sessions.put({ id: 'bot', parentId: 'staff', ended: 'revoked' });
  // Its parent has ended but it has not, so it must be revoked. `endOrphanedSessions` collects
  // open ids from the oldest record on: `bot` never gets among them, while `player` does and so
  // keeps its companion.
  sessions.put({ id: 'companion of the bot', parentId: 'bot', ended: null });
  sessions.put({ id: 'player', parentId: null, ended: null });
  sessions.put({ id: 'companion of the player', parentId: 'player', ended: null });
  old.close();

  migrate(path);
  const database = openDatabase(path, migrations);
  const open = [...database.collection<OldSession>('sessions', {}).all()].filter(({ ended }) => !ended);
  database.close();
  expect(open.map(({ id }) => id)).toEqual(['player', 'companion of the player']);
  rmSync(folder, { recursive: true });
});

test('the results of each player keep their order', () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-migrations-'));
  const path = join(folder, 'old.sqlite');
  const old = openDatabase(path, migrations.slice(0, 4));
  const results = old.collection<{ id: string; userId: string; score: number }>('matchResults', {});
  old.change(() => {
    for (let score = 0; score < 30; score += 1) {
      // Ids run against the order of storing: score 0 is `match 30` and score 27 is `match 3`, so
      // sorting by id would turn the results round. Sara gets the ten multiples of 3, Reza the
      // other twenty.
      results.put({ id: `match ${30 - score}`, userId: score % 3 === 0 ? 'sara' : 'reza', score });
    }
  });
  old.close();

  migrate(path);
  const store = openStore(path);
  expect(readResults(store, 'reza').map(({ score }) => score)).toHaveLength(20);
  expect(readResults(store, 'sara').map(({ score }) => score)).toEqual([0, 3, 6, 9, 12, 15, 18, 21, 24, 27]);
  // The user's id is gone from each result, as the record that groups them carries it.
  expect(readResults(store, 'sara').at(-1)).toEqual({ id: 'match 3', score: 27 });
  store.close();
  rmSync(folder, { recursive: true });
});

test('old conversations get threads', () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-migrations-'));
  const path = join(folder, 'old.sqlite');
  const old = openDatabase(path, migrations.slice(0, 4));
  // `gatherThreads` looks for the handle in `userId`, but matches senders and receivers against
  // `id`.
  old.collection<OldRecord>('users', {}).put({ id: 'support', userId: '100000000001' });
  const messages = old.collection<OldRecord>('directMessages', {});
  // The id is also the second of `createdAt`, so it must be one digit, and message 6 is the latest
  // between a and b.
  const write = (id: string, senderId: string, receiverId: string, message: string, marks = {}) =>
    messages.put({ id, senderId, receiverId, message, createdAt: `2026-12-27T00:00:0${id}.000Z`, ...marks });
  // Has to equal `welcomeText` of the migration exactly, or the thread of a would count as
  // `written`.
  const welcome = 'سلام! به نوارو خوش آمدی 🎉 اگر سؤالی داشتی یا مشکلی پیش آمد، همین‌جا برایمان بنویس.';
  write('1', 'support', 'a', welcome, { isSeen: true });
  write('2', 'support', 'b', welcome, { isSeen: false });
  write('3', 'b', 'support', 'کمک!', { isSeen: false });
  write('4', 'a', 'b', 'سلام', { isSeen: true, adminSeen: true });
  write('5', 'b', 'a', 'سلام', { isSeen: false, adminSeen: false });
  write('6', 'b', 'a', 'خوبی؟', { isSeen: false });
  old.close();

  // Ends at `gatherThreads`, so migrations added after it cannot change the threads expected here.
  migrate(path, migrations.slice(0, 6));
  const database = openDatabase(path, migrations.slice(0, 6));
  const threads = [...database.collection<OldRecord>('threads', {}).all()];
  expect(threads).toHaveLength(3);
  // The order of threads is left open. `unseen` follows `userIds`: a has not seen 5 and 6, b has
  // seen 4, which gives [2, 0]. Messages 5 and 6 are also the unmoderated ones, since a missing
  // `adminSeen` counts like false. In `b:support`, the unseen welcome and the unseen reply give
  // [1, 1].
  expect(threads).toEqual(
    expect.arrayContaining([
      {
        id: 'a:b',
        userIds: ['a', 'b'],
        last: database.collection<OldRecord>('directMessages', {}).get('6'),
        unseen: [2, 0],
        unmoderatedCount: 2,
        support: null,
      },
      expect.objectContaining({ id: 'a:support', unseen: [0, 0], support: 'welcomed' }),
      expect.objectContaining({ id: 'b:support', unseen: [1, 1], support: 'written' }),
    ]),
  );
  database.close();
  rmSync(folder, { recursive: true });
});
