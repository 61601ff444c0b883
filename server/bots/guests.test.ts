import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { SignedInAnswer } from '#rules/records/account.ts';
import type { RoomRecord, RoomSettings } from '#rules/records/room.ts';
import { addResult } from '../players/results.ts';
import { createRoom, invite } from '../rooms/entry.ts';
import {
  findGame,
  isTurnOf,
  move,
  openRoom,
  type Seat,
  send,
  sit,
  start,
  until,
} from '../rooms/testTable.ts';
import { scoreKey } from '../store/games.ts';
import type { Room } from '../store/rooms.ts';
import { createPlayer, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { findCompanion } from './freeBots.ts';

vi.mock('../rooms/timing.ts', async (original) => ({
  ...(await original<typeof import('../rooms/timing.ts')>()),
  botReadyMs: { least: 0, most: 1 },
  botThinkingMs: { least: 0, most: 1 },
  botRoundMs: 20,
}));

let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
const seats: Seat[] = [];

const settle = (autoJoinEnabled: boolean) =>
  server.context.store.playSettings.put({
    id: 'play',
    freeDailyGameLimit: 1000,
    bots: { ...botDefaults, autoJoinEnabled, postGameStayMinSeconds: 0, postGameStayMaxSeconds: 0 },
  });

beforeAll(async () => {
  server = await startTestServer();
  sara = await signIn(server, '+989173340001', 'سارا');
  reza = await signIn(server, '+989173340002', 'رضا');
});
afterEach(async () => {
  for (const { roomId, socket } of seats.splice(0)) {
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

/** Creates a room whose owner has waited long enough for bots to join. */
async function waitAlone(player: TestPlayer, slug: string, settings: RoomSettings = {}): Promise<Seat> {
  const game = await findGame(player, slug);
  const { id } = (await player.call<RoomRecord>('POST', `/games/${game.id}/rooms`, {})).body;
  const seat = sit(player, id);
  seats.push(seat);
  seat.socket.emit('room:update-settings', { roomId: id, settings, name: 'x' });
  await until('the room is open', () => seat.room?.name === 'x');
  const { rooms } = server.context.store;
  const room = rooms.get(id);
  if (room) rooms.put({ ...room, quietSince: new Date(0).toISOString() });
  return seat;
}

function firstFreeCell({ state }: Seat) {
  const board = state && 'board' in state && Array.isArray(state.board) ? state.board : [];
  const index = board.flat().indexOf(null);
  return index < 0 ? null : { row: Math.floor(index / 3), col: index % 3 };
}

test('a bot keeps a lonely player company, plays a match, and then another one or goes', async () => {
  settle(true);
  const { random } = server.context;
  const seat = await waitAlone(sara, 'tic_tac_toe', { rounds: 1 });
  for (const [matches, chance] of [0.1, 0.9].entries()) {
    server.context.random = () => chance;
    await until('a bot is ready', () => seat.room?.canStart === true);
    await start([seat]);
    while (seat.finished.length === matches) {
      const { version } = seat;
      const cell = isTurnOf(seat, sara.id) && firstFreeCell(seat);
      if (cell) send(seat, 'tic_tac_toe:place', cell);
      await until('it goes on', () => seat.version > version || seat.finished.length > matches);
    }
  }
  await until('the bot has left', () => seat.room?.players.length === 1);
  server.context.random = random;
});

test('a game that staff closed gets no more bots, the others do', async () => {
  settle(false);
  const { games } = server.context.store;
  const chess = games.first('slug', 'chess');
  if (!chess) throw new Error('There is no chess.');
  const [closed, open] = [await waitAlone(sara, 'chess'), await waitAlone(reza, 'quoridor')];
  games.put({ ...chess, status: 'inactive' });
  settle(true);
  await until('the other room has its bot', () => open.room?.players.length === 2);
  expect(server.context.store.rooms.get(closed.roomId)?.members).toHaveLength(1);
  games.put(chess);
});

test('no bot joins a player whom staff keep from bots', async () => {
  settle(false);
  const [kept, open] = [await waitAlone(sara, 'chess'), await waitAlone(reza, 'chess')];
  server.give(sara, { botBanned: true });
  settle(true);
  await until('the other room has its bot', () => open.room?.players.length === 2);
  expect(server.context.store.rooms.get(kept.roomId)?.members).toHaveLength(1);
  server.give(sara, { botBanned: false });
  await until('a bot has come', () => kept.room?.players.length === 2);
});

test('a beginner gets an easy bot while one is free, anybody else the next one', async () => {
  settle(false);
  const seat = await waitAlone(sara, 'chess');
  const { random, store } = server.context;
  const room = store.rooms.get(seat.roomId);
  if (!room) throw new Error('The room is missing.');
  const bots = store.users.find('role', 'bot');
  const place = bots.findIndex(({ bot }) => bot?.difficulty === 'hard');
  server.context.random = () => (place + 0.5) / bots.length;
  const companion = () => findCompanion(server.context, room)?.bot?.difficulty;
  expect(companion()).toBe('easy');
  const keep = (excludedGames: string[]) => {
    for (const user of bots) {
      if (user.bot?.difficulty === 'easy') store.users.put({ ...user, bot: { ...user.bot, excludedGames } });
    }
  };
  keep(['chess']);
  expect(companion()).toBe('hard');
  keep([]);
  const result = { userId: sara.id, gameId: room.gameId, score: 10, createdAt: new Date().toISOString() };
  for (let match = 0; match < 4; match += 1) addResult(store, { ...result, outcome: 'lost' });
  addResult(store, { ...result, score: 0, outcome: 'cancelled' });
  expect(companion()).toBe('easy');
  addResult(store, { ...result, outcome: 'won' });
  expect(companion()).toBe('hard');
  server.context.random = random;
});

test('bots leave a seat to an invited friend, and do not replace one that was sent away', async () => {
  settle(false);
  const [inviting, open] = [await waitAlone(sara, 'chess'), await waitAlone(reza, 'chess')];
  const { rooms } = server.context.store;
  const change = ({ roomId }: Seat, changes: Partial<Room> = {}) => {
    const room = rooms.get(roomId);
    if (room) rooms.put({ ...room, quietSince: new Date(0).toISOString(), ...changes });
  };
  const countIn = ({ roomId }: Seat) => rooms.get(roomId)?.members.length;
  const room = rooms.get(inviting.roomId);
  if (room) invite(server.context, room, reza.id);
  change(inviting);
  settle(true);
  await until('the other room has its bot', () => open.room?.players.length === 2);
  expect(countIn(inviting)).toBe(1);
  change(inviting, { keptSeats: [{ userId: reza.id, until: new Date().toISOString() }] });
  await until('a bot has come', () => inviting.room?.players.length === 2);

  settle(false);
  for (const seat of [inviting, open]) {
    const bot = seat.room?.players.find(({ isBot }) => isBot);
    seat.socket.emit('room:kick', { roomId: seat.roomId, userId: bot?.userUuid });
    await until('the bot is gone', () => seat.room?.players.length === 1);
  }
  change(inviting);
  change(open, { keptSeats: [] });
  settle(true);
  await until('the other room has a bot again', () => open.room?.players.length === 2);
  expect(countIn(inviting)).toBe(1);
});

test('bots fill a disco to six, so that everybody can be seen', async () => {
  settle(false);
  const { games, rooms } = server.context.store;
  const game = games.first('slug', 'disco_party');
  if (!game) throw new Error('There is no disco.');
  games.put({ ...game, vip: false, superVip: false });
  const disco = await waitAlone(sara, 'disco_party');
  const letBotsIn = () => {
    const room = rooms.get(disco.roomId);
    if (room) rooms.put({ ...room, quietSince: new Date(0).toISOString() });
  };
  settle(true);
  await until('six dance', () => {
    letBotsIn();
    return disco.room?.players.length === 6;
  });
  letBotsIn();
  const other = await waitAlone(reza, 'chess');
  await until('the other room has its bot', () => other.room?.players.length === 2);
  expect(rooms.get(disco.roomId)?.members).toHaveLength(6);
  games.put(game);
});

test('who enters a room of bots gets the next one after 5 seconds, however long its owner has played', async () => {
  settle(false);
  const { games, gameScores, rooms, users } = server.context.store;
  const game = games.first('slug', 'ludo');
  const bot = users.find('role', 'bot').find(({ id }) => !server.context.memberships.has(id));
  if (!game || !bot) throw new Error('A game and a free bot are needed.');
  games.put({ ...game, vip: false });
  gameScores.put({ id: scoreKey(bot.id, game.id), userId: bot.id, gameId: game.id, score: 60 });
  const { id } = createRoom(server.context, bot, game.id, { fake: { windowId: 'x', size: 2 } });
  const seat = sit(sara, id);
  seats.push(seat);
  await until('she is in', () => seat.room?.players.length === 2);
  const room = rooms.get(id);
  if (room) rooms.put({ ...room, quietSince: new Date(Date.now() - 5000).toISOString() });
  settle(true);
  await until('another bot has come', () => seat.room?.players.length === 3, 2000);
  games.put(game);
});

test('staff who act as a bot play for it, and it goes on by itself when they leave', async () => {
  settle(false);
  const staff = await signIn(server, '+989173340003', 'ناظر');
  server.give(staff, { role: 'observer' });
  const botId = server.context.store.users.first('role', 'bot')?.id ?? '';
  const { body } = await staff.call<SignedInAnswer>('POST', `/admin/bots/${botId}/impersonate`, {});
  const bot = createPlayer(server, body, staff.device);
  const table = await openRoom([sara, bot], 'quoridor');
  seats.push(...table);
  const [own, atBot] = table;
  if (!own || !atBot) throw new Error('Two seats are needed.');
  await start(table);
  await move(table, own, 'quoridor:move', { to: { row: 7, col: 4 } });
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(isTurnOf(own, botId)).toBe(true);
  await move(table, atBot, 'quoridor:move', { to: { row: 1, col: 4 } });

  atBot.socket.close();
  seats.pop();
  await until('the page is gone', () => !server.context.presence.isConnected(botId));
  const { version } = own;
  send(own, 'quoridor:move', { to: { row: 6, col: 4 } });
  await until('the bot has moved', () => own.version === version + 2 && isTurnOf(own, sara.id));
  expect(own.room?.players.every(({ isConnected }) => isConnected)).toBe(true);
});
