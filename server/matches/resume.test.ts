import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { openRoom, start } from '../rooms/testTable.ts';
import { databasePath, openStore } from '../store.ts';
import { signIn, startTestServer } from '../testPlayer.ts';

test('a match that the new version cannot read is called off, and its room is open again', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-resume-'));
  const before = await startTestServer({ dataFolder });
  const people = [await signIn(before, '+989171120001'), await signIn(before, '+989171120002')];
  const seats = await openRoom(people, 'quoridor');
  await start(seats);
  for (const { socket } of seats) socket.close();
  await before.close();

  const store = openStore(databasePath(dataFolder));
  for (const match of [...store.matches.all()]) store.matches.put({ ...match, slug: 'gone' });
  store.close();

  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const after = await startTestServer({ dataFolder });
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  const { matches, rooms } = after.context.store;
  expect(matches.size).toBe(0);
  expect(rooms.get(seats[0]?.roomId ?? '')).toMatchObject({ matchId: null, members: [{}, {}] });
  await after.close();
  rmSync(dataFolder, { recursive: true });
});
