/*
 * Checks what a starting server does with matches that an earlier run left in its database. Both
 * tests start a server on a fresh folder, begin a match and close the server, then edit the stored
 * records directly and start a second server on the same folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { openAllGames, openRoom, start, until } from '../rooms/testTable.ts';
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
  // The spread takes a copy first, so the puts do not change the collection while it is being
  // walked. No game has the new slug, which makes the match unreadable.
  for (const match of [...store.matches.all()]) store.matches.put({ ...match, slug: 'gone' });
  store.close();

  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const after = await startTestServer({ dataFolder });
  // One broken match, one complaint. The spy also keeps it out of the test output.
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  const { matches, rooms } = after.context.store;
  expect(matches.size).toBe(0);
  // Two empty objects match members with whatever fields, but the array length must agree: both
  // players are still seated.
  expect(rooms.get(seats[0]?.roomId ?? '')).toMatchObject({ matchId: null, members: [{}, {}] });
  await after.close();
  rmSync(dataFolder, { recursive: true });
});

test('a match without moves keeps the rest of its time, however long it has run', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-resume-'));
  const before = await startTestServer({ dataFolder });
  openAllGames(before);
  const seats = await openRoom([await signIn(before, '+989171120003')], 'disco_party');
  await start(seats);
  const { matchId = '', roomId, socket } = seats[0] ?? {};
  socket?.emit('game:client-ready', { roomId, matchId });
  // The clocks matter only once the gate is gone, so the test waits for that before it closes the
  // server.
  await until('the dance begins', () => before.context.store.matches.get(matchId)?.gate === null);
  socket?.close();
  await before.close();

  const store = openStore(databasePath(dataFolder));
  const match = store.matches.get(matchId);
  const now = Date.now();
  const time = { endsAt: now + 10_000 };
  if (match) {
    // The end time is held twice, on the match and in the game's state, and both must agree.
    // Counted from changedAt, the rest would be 120 seconds; counted from the pulse stored below,
    // it is 10. The upper bound at the end tells the two apart.
    store.matches.put({ ...match, ...time, changedAt: now - 110_000, state: { ...match.state, ...time } });
  }
  store.matchPulses.put({ id: 'latest', at: now });
  store.close();

  const after = await startTestServer({ dataFolder });
  const resumed = after.context.store.matches.get(matchId);
  const endsAt = resumed?.endsAt ?? 0;
  expect(resumed?.state).toMatchObject({ endsAt });
  expect(endsAt - Date.now()).toBeGreaterThan(0);
  expect(endsAt - Date.now()).toBeLessThanOrEqual(10_000);
  await after.close();
  rmSync(dataFolder, { recursive: true });
});
