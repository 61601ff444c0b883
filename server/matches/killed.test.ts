import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { move, openRoom, reload, type Seat, send, start, until } from '../rooms/testTable.ts';
import { startServerProcess } from '../serverProcess.ts';
import { createPlayer, signIn } from '../testPlayer.ts';

const pawn = (row: number) => ['quoridor:move', { to: { row, col: 4 } }] as const;

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-killed-match-'));
const children: ChildProcess[] = [];

async function startServer() {
  const server = await startServerProcess(dataFolder);
  children.push(server.child);
  return server;
}

afterEach(async () => {
  for (const child of children) {
    if (child.kill('SIGTERM')) await once(child, 'exit');
  }
  rmSync(dataFolder, { recursive: true });
});

test('a killed server comes back with the room, the match and every move that it confirmed', async () => {
  const first = await startServer();
  const people = [await signIn(first, '+989171110011', 'سارا'), await signIn(first, '+989171110012', 'رضا')];
  const seats = await openRoom(people, 'quoridor');
  const [sara, reza] = seats;
  if (!sara || !reza) throw new Error('Two players are needed.');
  await start(seats);
  await move(seats, sara, ...pawn(7));
  await move(seats, reza, ...pawn(1));
  const last = send(sara, ...pawn(6));
  await until('the last move is confirmed', () => sara.confirmed.has(last));
  first.child.kill('SIGKILL');
  const { state, version } = sara;
  await once(first.child, 'exit');

  const second = await startServer();
  for (const seat of seats) {
    const { device, id, token } = seat.player;
    reload(seat, createPlayer(second, { token, user: { id } }, device));
  }
  const isBack = ({ room, state }: Seat) =>
    state !== null && room?.players.every(({ isConnected }) => isConnected) === true;
  await until('both are back', () => seats.every(isBack));
  for (const seat of seats) {
    expect(seat.version).toBe(version);
    expect(seat.state).toEqual({ ...state, turnStartedAt: expect.any(String) });
    expect(seat.room).toMatchObject({ status: 'in_game', activeMatch: { matchId: seat.matchId } });
  }
  await move(seats, reza, ...pawn(2));
  await reza.socket.emitWithAck('game:leave', { roomId: reza.roomId, matchId: reza.matchId });
  await until('sara has won', () => sara.finished.length === 1);

  for (const { socket } of seats) socket.close();
}, 60_000);
