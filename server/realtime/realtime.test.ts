import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { GameInputMessage, GameSnapshotMessage } from '#rules/records/realtime.ts';
import { walkers } from '../bench/walkers.ts';
import { openAllGames, openRoom, reload, type Seat, sit, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import type { WorldStart } from './game.ts';
import { realtimeGames } from './games.ts';

vi.mock('../rooms/timing.ts', async (original) => ({
  ...(await original<typeof import('../rooms/timing.ts')>()),
  botReadyMs: { least: 0, most: 1 },
  botRoundMs: 20,
}));

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-realtime-'));
let server: TestServer;
let people: TestPlayer[];
const seats: Seat[] = [];
const snapshots: GameSnapshotMessage[] = [];

beforeAll(async () => {
  realtimeGames.set('volleyball', walkers);
  server = await startTestServer({ dataFolder });
  people = [await signIn(server, '+989174440001', 'سارا'), await signIn(server, '+989174440002', 'رضا')];
});
afterEach(async () => {
  for (const { roomId, socket } of seats.splice(0)) {
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
  snapshots.length = 0;
});
afterAll(async () => {
  await server.close();
  rmSync(dataFolder, { recursive: true });
});

const hear = ({ socket }: Seat) =>
  socket.on('game:snapshot', (snapshot: GameSnapshotMessage) => snapshots.push(snapshot));

/** Starts the match and waits until the first player receives a snapshot. */
async function play(table: Seat[]) {
  seats.push(...table);
  const [own] = table;
  if (!own) throw new Error('A player is needed.');
  hear(own);
  await start(table);
  expect(snapshots).toEqual([]);
  for (const { matchId, roomId, socket } of table) socket.emit('game:client-ready', { roomId, matchId });
  await until('snapshots come', () => snapshots.length > 2);
  return own;
}

function poseOf(userId: string) {
  const latest = snapshots.at(-1);
  const pose = latest?.gameSlug !== 'laser_runner' && latest?.data.players.find(({ id }) => id === userId);
  if (!pose) throw new Error('He is not in the snapshot.');
  return pose;
}

let lastSeq = 1_000_000;
function input({ matchId, player, roomId, socket }: Seat, traits: object) {
  lastSeq += 1;
  const resting = { seq: lastSeq, moveX: 0, moveY: 0, aimX: 0, aimY: 0, fire: false } as const;
  const message: GameInputMessage = { roomId, matchId, ...resting, ...traits };
  socket.emit('game:input', message);
  return player.id;
}

const nextSnapshots = (count: number) => {
  const { length } = snapshots;
  return until('more snapshots come', () => snapshots.length >= length + count);
};

test('people play from the gate to the end; a new page may count its inputs from anywhere', async () => {
  openAllGames(server);
  const own = await play(await openRoom(people, 'volleyball'));
  const [sara, reza] = people;
  const other = seats[1];
  if (!sara || !reza || !other) throw new Error('Two players are needed.');

  const { x } = poseOf(sara.id);
  input(own, { moveX: 1 });
  await until('she has moved', () => poseOf(sara.id).x > x + 0.1);
  await until('she stands, as nothing more is heard of her', () => poseOf(sara.id).motion === 'idle');
  const ticks = snapshots.map(({ tick }) => tick);
  expect(ticks).toEqual([...new Set(ticks)].sort((a, b) => a - b));
  expect(server.context.store.matches.get(own.matchId)?.version).toBe(2);

  snapshots.length = 0;
  reload(own);
  hear(own);
  await until('the new page sees the world', () => snapshots.length > 0);
  const before = poseOf(sara.id).x;
  lastSeq = 0;
  input(own, { moveX: 1 });
  await until('she has moved again', () => poseOf(sara.id).x > before + 0.1);

  await other.socket.emitWithAck('game:leave', { roomId: other.roomId, matchId: other.matchId });
  await until('it is over', () => own.finished.length === 1);
  expect(own.finished[0]?.result).toMatchObject({ winners: [sara.id], losers: [] });
  const names = own.heard.filter((name) => name !== 'game:snapshot').slice(-3);
  expect(names).toEqual(['game:events', 'game:finished', 'room:state']);
  expect(own.state).toMatchObject({ status: 'finished', score: {} });
  expect(own.state).not.toHaveProperty('ending');
  expect(server.context.live.matches.size).toBe(0);
});

test('forged, stale, too fast and broken inputs move nobody', async () => {
  openAllGames(server);
  const own = await play(await openRoom(people, 'volleyball'));
  const [sara, reza] = people;
  const other = seats[1];
  if (!sara || !reza || !other) throw new Error('Two players are needed.');
  const start = [poseOf(sara.id), poseOf(reza.id)];
  const pose = { ...poseOf(sara.id), motion: 'walk' };
  const near = { ...pose, x: pose.x + 0.2 };
  lastSeq = 5000;
  input(own, { arena3DPose: pose });

  const wrong: object[] = [
    { arena3DPose: { ...poseOf(reza.id), x: 0.1 } },
    { arena3DPose: { ...pose, x: pose.x + 3 } },
    { arena3DPose: { ...near, x: Number.NaN } },
    { arena3DPose: { ...near, motion: 'fly' } },
    { arena3DPose: near, moveX: Number.POSITIVE_INFINITY },
    { arena3DPose: near, seq: 5001 },
    { arena3DPose: near, seq: 17.5 },
    { arena3DPose: near, matchId: 'another' },
    { arena3DPose: near, roomId: 'another' },
    { moveX: '1' },
  ];
  for (const traits of wrong) input(own, traits);
  own.socket.emit('game:input', null);
  await nextSnapshots(4);
  expect([poseOf(sara.id), poseOf(reza.id)]).toMatchObject(start.map(({ x, z }) => ({ x, z })));

  input(own, { arena3DPose: near });
  await until('an honest step counts', () => Math.abs(poseOf(sara.id).x - near.x) < 0.001);

  // Far more inputs than a page sends: those above the limit are dropped.
  const { world } = server.context.live.matches.get(own.matchId) ?? {};
  if (!world) throw new Error('The match is over.');
  const takes = vi.spyOn(world, 'input');
  for (let count = 0; count < 200; count += 1) input(own, {});
  await nextSnapshots(4);
  expect(takes.mock.calls.length).toBeLessThan(60);
});

test('bots keep a lonely player company and walk about', async () => {
  openAllGames(server, true);
  const [sara] = people;
  if (!sara) throw new Error('A player is needed.');
  const game = server.context.store.games.first('slug', 'volleyball');
  const { body } = await sara.call<{ id: string }>('POST', `/games/${game?.id}/rooms`, {});
  const seat = sit(sara, body.id);
  await until('the page is in', () => seat.room !== null);
  const { rooms } = server.context.store;
  const room = rooms.get(body.id);
  if (room) rooms.put({ ...room, quietSince: new Date(0).toISOString() });
  await until('a bot is ready', () => seat.room?.canStart === true);
  await play([seat]);
  const bot = seat.room?.players.find(({ isBot }) => isBot)?.userUuid ?? '';
  const { x, z } = poseOf(bot);
  await until('the bot has moved', () => Math.hypot(poseOf(bot).x - x, poseOf(bot).z - z) > 0.3);
});

test.each(['begin', 'tick', 'leave'])('a simulation whose %s fails cancels its match', async (name) => {
  openAllGames(server);
  const fail = () => {
    throw new Error('broken');
  };
  const begin = (setup: WorldStart) => Object.assign(walkers.begin(setup), { [name]: fail });
  realtimeGames.set('volleyball', { ...walkers, begin: name === 'begin' ? fail : begin });
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const table = await openRoom(people, 'volleyball');
  seats.push(...table);
  await start(table);
  for (const { matchId, roomId, socket } of table) socket.emit('game:client-ready', { roomId, matchId });
  const [own, other] = table;
  if (name === 'leave') {
    await until('they play', () => server.context.live.matches.size > 0);
    await other?.socket.emitWithAck('room:leave', { roomId: other.roomId });
  }
  await until('it is cancelled', () => own?.finished.length === 1);
  expect(own?.finished[0]?.notice).toContain('خطایی');
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  realtimeGames.set('volleyball', walkers);
});

test('after a restart the match is off at no cost, and the room is open again', async () => {
  openAllGames(server);
  const own = await play(await openRoom(people, 'volleyball'));
  const { roomId } = own;
  await server.close();
  server = await startTestServer({ dataFolder, port: server.port });
  const { matches, rooms } = server.context.store;
  expect(matches.size).toBe(0);
  expect(rooms.get(roomId)).toMatchObject({
    matchId: null,
    lastFinish: { message: { result: { winners: [], losers: [] } } },
  });
  await until('the players are back', () => seats.every(({ socket }) => socket.connected));
});
