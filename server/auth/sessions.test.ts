/*
 * Moves a clock by hand to check that the cleanup of ended sessions counts from their end, not
 * from their opening.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { createUser } from '../players/account.ts';
import { openStore } from '../store.ts';
import { createDevice } from '../testPlayer.ts';
import { createSessions } from './sessions.ts';

const dayMs = 86_400_000;

test('a session is kept for a month from its end on, however old it is', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-sessions-'));
  const store = openStore(':memory:');
  let time = Date.now();
  const sessions = createSessions(
    store,
    dataFolder,
    () => time,
    () => {},
  );
  const sara = createUser(store, time, { fullName: 'سارا' });
  const { publicKeyJwk } = createDevice();
  const old = sessions.openOnly(sara.id, publicKeyJwk);
  time += 90 * dayMs;
  const current = sessions.openOnly(sara.id, publicKeyJwk);
  time += 29 * dayMs;
  // Day 119: opening the second session ended the first on day 90, and the limit is day 89, so it
  // stays.
  sessions.deleteLongEnded();
  // A moved session is refused before its proof is looked at, so none is needed here.
  await expect(sessions.prove(old, undefined)).rejects.toMatchObject({
    details: { code: 'ACTIVE_ELSEWHERE' },
  });

  // Day 121: the limit is day 91, past that end.
  time += 2 * dayMs;
  sessions.deleteLongEnded();
  expect(Array.from(store.sessions.all(), ({ ended }) => ended)).toEqual([null]);
  expect(sessions.ownerOf(current)).toBe(sara.id);
  store.close();
  rmSync(dataFolder, { recursive: true });
});
