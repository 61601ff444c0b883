import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readResults } from '../players/results.ts';
import { openStore } from '../store.ts';
import { openDatabase } from './database.ts';
import { migrate } from './migrate.ts';
import { migrations } from './migrations.ts';

interface OldSession {
  id: string;
  parentId: string | null;
  ended: string | null;
}

test('sessions end whose parents have ended, and no others', () => {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-migrations-'));
  const path = join(folder, 'old.sqlite');
  const old = openDatabase(path, migrations.slice(0, 1));
  const sessions = old.collection<OldSession>('sessions', {});
  sessions.put({ id: 'staff', parentId: null, ended: 'revoked' });
  sessions.put({ id: 'bot', parentId: 'staff', ended: 'revoked' });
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
      results.put({ id: `match ${30 - score}`, userId: score % 3 === 0 ? 'sara' : 'reza', score });
    }
  });
  old.close();

  migrate(path);
  const store = openStore(path);
  expect(readResults(store, 'reza').map(({ score }) => score)).toHaveLength(20);
  expect(readResults(store, 'sara').map(({ score }) => score)).toEqual([0, 3, 6, 9, 12, 15, 18, 21, 24, 27]);
  expect(readResults(store, 'sara').at(-1)).toEqual({ id: 'match 3', score: 27 });
  store.close();
  rmSync(folder, { recursive: true });
});
