/*
 * Makes the store fail while a match is being ended, and checks that a later try ends it with the
 * right outcome. The first test breaks a single deletion within the store change. The second uses
 * a match in real time and refuses writes from the first finished state until the test makes room
 * again.
 */
import { expect, test, vi } from 'vitest';
import { readResults } from '../players/results.ts';
import { letTimePass, openRoom, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer } from '../testPlayer.ts';

test('a match whose end could not be written ends a moment later, with one reward', async () => {
  const server = await startTestServer();
  const people = [await signIn(server, '+989171130001'), await signIn(server, '+989171130002')];
  const [sara, reza] = await openRoom(people, 'quoridor');
  if (!sara || !reza) throw new Error('Two players are needed.');
  await start([sara, reza]);
  letTimePass(server, sara.matchId);

  const { store } = server.context;
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  // By then the points are counted.
  vi.spyOn(store.matches, 'delete').mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  const left = await reza.socket.emitWithAck('game:leave', {
    roomId: reza.roomId,
    matchId: reza.matchId,
  });
  // Leaving succeeds for the player even though the end could not be written; the match stays in
  // the store for the next try.
  expect(left).toEqual({ ok: true });
  expect(store.matches.size).toBe(1);
  await until('sara has won', () => sara.finished.length > 0);
  expect(complaint).toHaveBeenCalledOnce();
  vi.restoreAllMocks();

  expect(store.matches.size).toBe(0);
  expect(sara.finished).toHaveLength(1);
  const results = readResults(store, sara.player.id);
  expect(results).toMatchObject([{ outcome: 'won', score: expect.any(Number) }]);
  // The failed change had already counted the reward. Had that part stayed, there would be two
  // results, or more xp than the one result's score.
  expect(store.users.get(sara.player.id)?.xp).toBe(results[0]?.score);
  for (const { socket } of [sara, reza]) socket.close();
  await server.close();
});

test('a match in real time whose end could not be written keeps its winner', async () => {
  const server = await startTestServer();
  const people = [await signIn(server, '+989171130003'), await signIn(server, '+989171130004')];
  const [sara, reza] = await openRoom(people, 'volleyball');
  if (!sara || !reza) throw new Error('Two players are needed.');
  await start([sara, reza]);
  const { live, store } = server.context;
  const { matchId, roomId } = sara;
  for (const { socket } of [sara, reza]) socket.emit('game:client-ready', { roomId, matchId });
  await until('they play', () => live.matches.has(matchId));

  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const { change, matches } = store;
  // Taken before the spies replace them, so that writes still reach the store while there is room.
  const put = matches.put.bind(matches);
  let isFull = false;
  vi.spyOn(matches, 'put').mockImplementation((match) => {
    // The disk fills at the first write of a finished state. Once an error has been logged this
    // can't set the flag again, so resetting it below lets the next try through.
    isFull ||= match.state.status === 'finished' && complaint.mock.calls.length === 0;
    if (isFull) throw new Error('disk full');
    return put(match);
  });
  vi.spyOn(store, 'change').mockImplementation((work) => {
    if (isFull) throw new Error('disk full');
    return change(work);
  });
  await reza.socket.emitWithAck('room:leave', { roomId });
  await until('the disk is full', () => complaint.mock.calls.length > 0);
  isFull = false;
  await until('the match is over', () => sara.finished.length > 0, 8000);
  vi.restoreAllMocks();
  // Reza left, so he has to remain the loser although the first write of the finished state was
  // refused.
  expect(sara.finished[0]?.result).toMatchObject({ winners: [sara.player.id], losers: [reza.player.id] });
  for (const { socket } of [sara, reza]) socket.close();
  await server.close();
});
