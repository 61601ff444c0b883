import { afterAll, beforeAll, expect, test } from 'vitest';
import { changeSettings } from '../settings.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { findGame, openRoom, start, until } from './testTable.ts';

let server: TestServer;
let player: TestPlayer;
let other: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  [player, other] = [await signIn(server, '+989210000021'), await signIn(server, '+989210000022')];
});
afterAll(() => server.close());

test('in a closed app only staff open rooms and start games', async () => {
  const seats = await openRoom([player, other], 'tic_tac_toe');
  const lockdown = { enabled: true, message: '' };
  changeSettings(server.context.store, { lockdown });
  const [owner] = seats;
  owner?.socket.emit('room:start-game', { roomId: owner.roomId });
  await until('the start is refused', () => owner?.errors.length === 1);
  expect(owner?.errors[0]?.message).toContain('موقتاً در دسترس نیست');

  const { id } = await findGame(player, 'chess');
  expect((await player.call('POST', `/games/${id}/rooms`)).status).toBe(403);
  server.give(player, { role: 'observer' });
  await start(seats);
  for (const { socket } of seats) socket.close();
});
