/*
 * Checks what closing the app does: ordinary players can open no room and start no match, staff
 * still can, and the players' running matches are cancelled without points. Both tests share one
 * server and its store, so each begins by turning the lockdown off, which lets ordinary players
 * open their room first.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { readResults } from '../players/results.ts';
import { changeSettings } from '../settings.ts';
import { signIn, startTestServer, type TestServer } from '../testPlayer.ts';
import { findGame, openRoom, start, until } from './testTable.ts';

let server: TestServer;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test('in a closed app only staff open rooms and start games', async () => {
  const [player, other] = [await signIn(server, '+989210000021'), await signIn(server, '+989210000022')];
  changeSettings(server.context.store, { lockdown: { enabled: false, message: '' } });
  // Opened while the app is still open, so that the refusal below can come from the start alone.
  const seats = await openRoom([player, other], 'tic_tac_toe');
  const lockdown = { enabled: true, message: '' };
  changeSettings(server.context.store, { lockdown });
  const [owner] = seats;
  owner?.socket.emit('room:start-game', { roomId: owner.roomId });
  await until('the start is refused', () => owner?.errors.length === 1);
  expect(owner?.errors[0]?.message).toContain('موقتاً در دسترس نیست');

  const { id } = await findGame(player, 'chess');
  expect((await player.call('POST', `/games/${id}/rooms`)).status).toBe(403);
  // Only the owner gets a staff role; his guest stays an ordinary player, and the start goes
  // through all the same.
  server.give(player, { role: 'observer' });
  await start(seats);
  for (const { roomId, socket } of seats) {
    // The next test counts all matches in the store, so both players leave properly before their
    // sockets close.
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});

test('closing the app cancels running matches without points and tells the players why', async () => {
  const { store } = server.context;
  changeSettings(store, { lockdown: { enabled: false, message: '' } });
  const [mina, nima] = [await signIn(server, '+989210000023'), await signIn(server, '+989210000024')];
  const seats = await openRoom([mina, nima], 'tic_tac_toe');
  await start(seats);
  const [observer, admin] = [await signIn(server, '+989210000025'), await signIn(server, '+989210000026')];
  server.give(observer, { role: 'observer' });
  server.give(admin, { role: 'admin' });
  const staff = await openRoom([observer, admin], 'tic_tac_toe');
  await start(staff);
  // Goes through the admin route, not changeSettings as above, so that the cancelling it sets off
  // is tested too.
  await admin.call('PATCH', '/admin/lockdown', { enabled: true });
  await until('both are told', () => seats.every(({ finished }) => finished.length === 1));
  expect(seats[0]?.finished[0]).toMatchObject({
    result: { winners: [], losers: [], score: {} },
    notice: expect.stringContaining('بسته شد'),
  });
  // A cancelled match still goes into each player's results, with a score of 0.
  expect([mina, nima].map(({ id }) => readResults(store, id).at(-1))).toMatchObject([
    { score: 0, outcome: 'cancelled' },
    { score: 0, outcome: 'cancelled' },
  ]);
  // The match left over is the one between the two staff members.
  expect(store.matches.size).toBe(1);
  for (const { socket } of [...seats, ...staff]) socket.close();
});
