import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { BotTreasury, FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { leaveRoom } from '../rooms/leave.ts';
import { findGame, sit, until } from '../rooms/testTable.ts';
import type { Room } from '../store/rooms.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { updateFakeRooms } from './fakeRooms.ts';

// The rounds of these rooms are run by the tests, at times of their own.
vi.mock('../rooms/timing.ts', async (original) => ({
  ...(await original<typeof import('../rooms/timing.ts')>()),
  fakeRoomRoundMs: 3_600_000,
  botReadyMs: { least: 0, most: 1 },
  botRoundMs: 20,
}));

let dataFolder: string;
let server: TestServer;
let observer: TestPlayer;

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-test-'));
  server = await startTestServer({ dataFolder });
  observer = await signIn(server, '+989173360001', 'ناظر');
  server.give(observer, { role: 'observer' });
});
afterEach(async () => {
  await server.close();
  rmSync(dataFolder, { recursive: true });
});

const minuteMs = 60_000;
/** A time of one evening in Tehran; hours from 24 are those of the following day. */
const at = (hour: number, minute = 0, second = 0) =>
  Date.parse('2026-03-01T00:00:00+03:30') + (hour * 60 + minute) * minuteMs + second * 1000;

function run(time: number, rounds = 1) {
  for (let round = 0; round < rounds; round += 1) updateFakeRooms({ ...server.context, now: () => time });
}

const rooms = (): Readonly<Room>[] => [...server.context.store.rooms.all()];
const sizes = () => rooms().map(({ members }) => members.length);
const bots = () => server.context.store.users.find('role', 'bot');
const xpOf = (ids: string[]) => ids.map((id) => server.context.store.users.get(id)?.xp ?? 0);
const membersOf = (room: Readonly<Room> | undefined) => room?.members.map(({ userId }) => userId) ?? [];

async function addWindow(slug: string, fields: object = {}) {
  const gameId = server.context.store.games.first('slug', slug)?.id;
  const window = { gameId, startTime: '22:00', endTime: '02:00', maxRooms: 2, roomLifetimeMinutes: 10 };
  const body = { ...window, enabled: true, ...fields };
  return observer.call<FakeRoomSchedule>('POST', '/admin/fake-room-schedules', body);
}

test('rooms open in their window, fill slowly, pay at their end and follow each other until it closes', async () => {
  await addWindow('quoridor');
  run(at(21, 59), 3);
  expect(rooms()).toEqual([]);
  run(at(22), 3);
  expect(sizes()).toEqual([1, 1]);
  run(at(22, 0, 9));
  expect(sizes()).toEqual([1, 1]);
  run(at(22, 0, 10));
  expect(sizes()).toEqual([2, 2]);
  run(at(22, 1), 5);
  expect(sizes()).toEqual([2, 2]);
  expect((await observer.call<BotTreasury>('GET', '/admin/fake-room-treasury')).body).toEqual({
    totalBots: bots().length,
    busyBots: 4,
  });

  const [first] = rooms();
  const before = xpOf(membersOf(first));
  run(at(22, 10), 2);
  expect(rooms()).toHaveLength(2);
  expect(rooms()).not.toContainEqual(expect.objectContaining({ id: first?.id }));
  const gained = xpOf(membersOf(first)).map((xp, index) => xp - (before[index] ?? 0));
  expect(gained.sort()).toEqual([0, 5]);

  run(at(25, 59));
  expect(rooms().length).toBeGreaterThan(0);
  run(at(26));
  expect(rooms()).toEqual([]);
});

test('a person makes a room normal, and plays with the bot that has opened it', async () => {
  await addWindow('tic_tac_toe', { maxRooms: 1 });
  run(at(22));
  const [room] = rooms();
  const sara = await signIn(server, '+989173360002', 'سارا');
  const { playSettings } = server.context.store;
  const limit = (freeDailyGameLimit: number) =>
    playSettings.put({ id: 'play', freeDailyGameLimit, bots: botDefaults });
  limit(0);
  await sara.call('POST', `/rooms/${room?.id}/join`, {});
  const seat = sit(sara, room?.id ?? '');
  await until('she is connected', () => seat.room?.players[1]?.isConnected === true);
  // Another one takes its place in the window, and the window's end leaves hers alone.
  run(at(22));
  expect(rooms()).toHaveLength(2);
  run(at(3 + 24));
  expect(rooms().map(({ id }) => id)).toEqual([room?.id]);

  seat.socket.emit('room:ready', { roomId: seat.roomId });
  await until('she hears of her limit', () => seat.errors.length > 0);
  expect(seat.errors).toMatchObject([{ code: 'DAILY_GAME_LIMIT' }]);
  limit(10);
  seat.socket.emit('room:ready', { roomId: seat.roomId });
  await until('the match runs', () => seat.matchId !== '');

  await seat.socket.emitWithAck('room:leave', { roomId: seat.roomId });
  seat.socket.close();
  expect(rooms()).toEqual([]);
});

test('a room that lets no bot in holds up neither its window nor the others', async () => {
  await addWindow('chess', { maxRooms: 1 });
  run(at(22));
  const [room] = rooms();
  // As when staff have acted as its bot.
  if (room) server.context.store.rooms.put({ ...room, kickedIds: bots().map(({ id }) => id) });
  await addWindow('quoridor', { maxRooms: 1 });
  run(at(22, 1));
  expect(rooms().map(({ slug }) => slug)).toEqual(['chess', 'quoridor']);
  run(at(22, 10));
  expect(rooms()).not.toContainEqual(expect.objectContaining({ id: room?.id }));
});

test('a deleted window closes its rooms, and all their bots have lost', async () => {
  const { playSettings } = server.context.store;
  const pay = { ...botDefaults, fakeRoomWinXp: 100, fakeRoomLossXp: 3 };
  playSettings.put({ id: 'play', freeDailyGameLimit: 10, bots: pay });
  const { id } = (await addWindow('ludo')).body;
  run(at(23), 2);
  run(at(23, 1));
  const members = rooms().flatMap(membersOf);
  expect(members).toHaveLength(4);
  const before = xpOf(members);
  await observer.call('DELETE', `/admin/fake-room-schedules/${id}`);
  expect(rooms()).toEqual([]);
  expect(xpOf(members)).toEqual(before.map((xp) => xp + 3));
});

test('a waiting player gets a bot although all of them sit in rooms of their own', async () => {
  const sara = await signIn(server, '+989173360003', 'سارا');
  const game = await findGame(sara, 'quoridor');
  const { id } = (await sara.call<{ id: string }>('POST', `/games/${game.id}/rooms`, {})).body;
  await addWindow('chess', { maxRooms: 100 });
  run(at(22), 100);
  expect(rooms()).toHaveLength(bots().length + 1);
  const { store } = server.context;
  const own = store.rooms.get(id);
  if (own) store.rooms.put({ ...own, quietSince: new Date(0).toISOString() });
  await until('a bot has come', () => store.rooms.get(id)?.members.length === 2);
  // The bot's own room is gone for good.
  expect(rooms()).toHaveLength(bots().length);
  expect(new Set(rooms().flatMap(membersOf)).size).toBe(bots().length + 1);
});

test('rooms survive a restart; games for bots only fill at once and let nobody in', async () => {
  await addWindow('color_floor', { maxRooms: 1 });
  run(at(22));
  expect(sizes()).toEqual([8]);
  const [room] = rooms();
  await server.close();
  server = await startTestServer({ dataFolder });
  expect(rooms()).toEqual([room]);
  const sara = await signIn(server, '+989173360004', 'سارا');
  server.give(sara, { superVip: true });
  leaveRoom(server.context, { id: room?.id ?? '' }, room?.members[3]?.userId ?? '');
  expect(sizes()).toEqual([7]);
  expect((await sara.call('POST', `/rooms/${room?.id}/join`, {})).status).toBe(409);
  run(at(22, 10));
  expect(rooms()).not.toContainEqual(expect.objectContaining({ id: room?.id }));
});

test.each([
  [{ startTime: '24:00' }, 400],
  [{ endTime: '7:05' }, 400],
  [{ maxRooms: 0 }, 400],
  [{ roomLifetimeMinutes: 1.5 }, 400],
  [{ gameId: 'chess' }, 404],
  [{ startTime: ' 23:59 ', endTime: '23:59' }, 200],
])('a window with %j is answered with %i', async (fields, status) => {
  expect((await addWindow('chess', fields)).status).toBe(status);
  expect([...server.context.store.fakeRoomWindows.all()]).toHaveLength(status === 200 ? 1 : 0);
});

test('only games get rooms of bots, and a window that was set for a tool gives no points', async () => {
  expect((await addWindow('effect_viewer')).status).toBe(400);
  const { fakeRoomWindows, games } = server.context.store;
  const window = { startTime: '22:00', endTime: '02:00', maxRooms: 1, roomLifetimeMinutes: 1, enabled: true };
  const gameId = games.first('slug', 'effect_viewer')?.id ?? '';
  fakeRoomWindows.put({ id: 'old', gameId, ...window });
  const before = xpOf(bots().map(({ id }) => id));
  run(at(22), 5);
  expect(rooms()).toEqual([]);
  run(at(22, 5), 5);
  expect(xpOf(bots().map(({ id }) => id))).toEqual(before);
});
