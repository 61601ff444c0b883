/*
 * Kills a server process in the middle of a quoridor match and starts it again. Both players then
 * reload and must find the version and board that were last confirmed, and the match must still be
 * playable to its end.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { move, openRoom, reload, type Seat, send, start, until } from '../rooms/testTable.ts';
import { ServerProcess } from '../serverProcess.ts';
import { signIn } from '../testPlayer.ts';

const pawn = (row: number) => ['quoridor:move', { to: { row, col: 4 } }] as const;

let server: ServerProcess;
beforeAll(async () => {
  server = await ServerProcess.start();
});
afterAll(() => server?.close());

test('a killed server comes back with the room, the match and every move that it confirmed', async () => {
  const people = [
    await signIn(server, '+989171110011', 'سارا'),
    await signIn(server, '+989171110012', 'رضا'),
  ];
  const seats = await openRoom(people, 'quoridor');
  const [sara, reza] = seats;
  if (!sara || !reza) throw new Error('Two players are needed.');
  await start(seats);
  await move(seats, sara, ...pawn(7));
  await move(seats, reza, ...pawn(1));
  // Waits for the sender's confirmation alone, so that the kill follows it as closely as possible:
  // a confirmed move must already survive.
  const last = send(sara, ...pawn(6));
  await until('the last move is confirmed', () => sara.confirmed.has(last));
  const { state, version } = sara;
  await server.kill();

  await server.start();
  for (const seat of seats) reload(seat);
  const isBack = ({ room, state }: Seat) =>
    state !== null && room?.players.every(({ isConnected }) => isConnected) === true;
  await until('both are back', () => seats.every(isBack));
  for (const seat of seats) {
    expect(seat.version).toBe(version);
    // The start of the turn may be set anew after the restart, so any string passes there; all
    // else must be equal.
    expect(seat.state).toEqual({ ...state, turnStartedAt: expect.any(String) });
    expect(seat.room).toMatchObject({ status: 'in_game', activeMatch: { matchId: seat.matchId } });
  }
  // Sara moved last, so the restored match must accept Reza's move.
  await move(seats, reza, ...pawn(2));
  await reza.socket.emitWithAck('game:leave', { roomId: reza.roomId, matchId: reza.matchId });
  await until('the match is over', () => sara.finished.length === 1);

  for (const { socket } of seats) socket.close();
});
