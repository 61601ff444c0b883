import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { LoadingGate } from '#rules/records/match.ts';
import type { RoomListItem, RoomRecord } from '#rules/records/room.ts';
import { finishMatch } from '../matches/finish.ts';
import { scoreKey } from '../store/games.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { setReady } from './commands.ts';
import { createRoom, joinRoom, roomOrRefuse } from './entry.ts';
import { leaveRoom } from './leave.ts';
import { findGame, openRoom, reload, type Seat, send, sit, start, until } from './testTable.ts';

// Football stands for any game with a loading gate; it plays by the rules of tic-tac-toe here. Billiards
// stands for a game that the server cannot play yet.
vi.mock('../games/modules.ts', async (original) => {
  const modules = await original<typeof import('../games/modules.ts')>();
  const stand = (slug: string) => (slug === 'football' ? 'tic_tac_toe' : slug);
  return {
    findGameModule: (slug: string) =>
      slug === 'billiards' ? undefined : modules.findGameModule(stand(slug)),
    gameModuleOrRefuse: (slug: string) => modules.gameModuleOrRefuse(stand(slug)),
  };
});

let server: TestServer;
let people: TestPlayer[];
const seats: Seat[] = [];

function limitStarts(freeDailyGameLimit: number) {
  const bots = { ...botDefaults, autoJoinEnabled: false };
  server.context.store.playSettings.put({ id: 'play', freeDailyGameLimit, bots });
}

beforeAll(async () => {
  server = await startTestServer();
  limitStarts(1000);
});
let lastPhone = 9_173_330_010;
/** New ones for every test, as all together send more commands than one player may. */
beforeEach(async () => {
  people = await Promise.all(
    ['سارا', 'رضا', 'مینا'].map((name) => {
      lastPhone += 1;
      return signIn(server, `0${lastPhone}`, name);
    }),
  );
});
afterEach(async () => {
  limitStarts(1000);
  for (const { roomId, socket } of seats.splice(0)) {
    if (socket.connected) await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

/** A room of Sara's with Reza as her guest; Mina is not in it. */
async function open(slug = 'tic_tac_toe') {
  const [sara, reza, mina] = people;
  if (!sara || !reza || !mina) throw new Error('Three players are needed.');
  const [owner, guest] = await openRoom([sara, reza], slug);
  if (!owner || !guest) throw new Error('Two seats are needed.');
  seats.push(owner, guest);
  return { owner, guest, sara, reza, mina };
}

const errorOf = async (seat: Seat, event: string, payload: object = {}) => {
  const before = seat.errors.length;
  seat.socket.emit(event, { roomId: seat.roomId, ...payload });
  await until(`${event} is refused`, () => seat.errors.length > before);
  return seat.errors.at(-1)?.message;
};

const join = (player: TestPlayer, { roomId }: Seat) =>
  player.call<{ message?: string }>('POST', `/rooms/${roomId}/join`, {});

test('commands are refused to those who may not give them, and when they make no sense', async () => {
  const { guest, owner, reza, sara, mina } = await open();
  const toReza = { userId: reza.id };
  const settings = { settings: {}, name: 'x' };
  const refusals: [Seat, event: string, payload: object, message: string][] = [
    [guest, 'room:start-game', {}, 'Only the room owner can start the game'],
    [guest, 'room:kick', { userId: sara.id }, 'Only the room owner can remove players'],
    [guest, 'room:transfer-ownership', toReza, 'Only the room owner can transfer ownership'],
    [guest, 'room:update-settings', settings, 'Only the room owner can update settings'],
    [owner, 'room:kick', {}, 'userId is required'],
    [owner, 'room:kick', { userId: sara.id }, 'You cannot remove yourself from the room'],
    [owner, 'room:kick', { userId: mina.id }, 'That player is not in this room'],
    [owner, 'room:transfer-ownership', { userId: sara.id }, 'You are already the room owner'],
    [owner, 'room:change-team', toReza, 'Forbidden'],
    [owner, 'room:update-settings', { name: 'x' }, 'settings must be an object'],
    [owner, 'room:update-settings', { ...settings, name: '  ' }, 'Name must be at least 1 character'],
    [
      owner,
      'room:update-settings',
      { ...settings, name: 'x'.repeat(129) },
      'Name must be at most 128 characters',
    ],
    [owner, 'room:update-settings', { settings: { rounds: 11 } }, 'rounds must be between 1 and 10'],
    [owner, 'room:update-settings', { settings: { rounds: 1.5 } }, 'rounds must be between 1 and 10'],
    [owner, 'room:update-settings', { settings: { boardSize: 4 } }, 'boardSize must be 3'],
    [owner, 'room:update-settings', { settings: { privateRoom: 1 } }, 'privateRoom must be a boolean'],
    [owner, 'room:update-settings', { settings: { speed: 2 } }, 'Unsupported game settings'],
    [
      owner,
      'room:update-settings',
      { settings: { privateRoom: true } },
      'اتاق خصوصی برای کاربرانی است که اشتراک فعال دارند.',
    ],
    [owner, 'game:cancel-request', { matchId: '' }, 'Cancel requests are only available during games'],
    [owner, 'room:join', { roomId: 'elsewhere' }, 'Room not found'],
  ];
  const before = owner.room;
  for (const [seat, event, payload, message] of refusals) {
    expect([event, await errorOf(seat, event, payload)]).toEqual([event, message]);
  }
  guest.socket.emit('room:unready', { roomId: guest.roomId });
  await until('the guest is not ready', () => owner.room?.canStart === false);
  expect(await errorOf(owner, 'room:start-game')).toBe('All players must be ready before starting');
  guest.socket.emit('room:ready', { roomId: guest.roomId });
  await until('the guest is ready', () => owner.room?.canStart === true);
  expect(owner.room).toEqual(before);

  await start([owner, guest]);
  for (const [event, payload, message] of [
    ['room:start-game', {}, 'Game can only be started from a waiting room'],
    ['room:ready', {}, 'Ready state can only change in waiting rooms'],
    ['room:kick', toReza, 'Players can only be removed while the room is waiting'],
    ['room:update-settings', settings, 'Settings can only be changed while the room is waiting'],
  ] as const) {
    expect(await errorOf(owner, event, payload)).toBe(message);
  }
});

test('doors: full, kicked, private, invited, in a game, for others only', async () => {
  const { guest, mina, owner, reza, sara } = await open();
  expect((await join(mina, owner)).body.message).toBe('Room is full');
  expect((await join(reza, owner)).status).toBe(200);

  owner.socket.emit('room:kick', { roomId: owner.roomId, userId: reza.id });
  await until('he is out', () => owner.room?.players.length === 1 && guest.errors.length === 1);
  expect(guest.heard.slice(-2)).toEqual(['room:error', 'room:user-left']);
  expect((await join(reza, owner)).body.message).toBe('شما از این اتاق اخراج شده‌اید');

  server.give(sara, { subscriptionUntil: inAnHour() });
  const isPrivate = { settings: { privateRoom: true }, name: 'x' };
  owner.socket.emit('room:update-settings', { roomId: owner.roomId, ...isPrivate });
  await until('the room is locked', () => owner.room?.isLocked === true);
  expect((await join(mina, owner)).body.message).toBe('ورود به این اتاق فقط با دعوت امکان‌پذیر است');
  const game = await findGame(mina, 'tic_tac_toe');
  const listed = async (player = mina) =>
    (await player.call<RoomListItem[]>('GET', `/games/${game.id}/rooms`)).body.find(
      ({ id }) => id === owner.roomId,
    );
  expect(await listed()).toMatchObject({ isLocked: true, canJoin: false, currentPlayerCount: 1 });

  const invite = () => sara.call('POST', `/rooms/${owner.roomId}/invitations`, { userId: mina.id });
  expect((await invite()).status).toBe(404);
  await sara.call('POST', '/friends/requests', { receiverId: mina.id });
  const { body } = await mina.call<{ friendRequest: { id: string } }[]>('GET', '/notifications');
  await mina.call('POST', `/friends/requests/${body[0]?.friendRequest.id}/accept`);
  expect((await invite()).status).toBe(200);
  expect(await listed()).toMatchObject({ canJoin: true });

  owner.socket.emit('room:update-settings', { roomId: owner.roomId, settings: {}, name: 'x' });
  await until('the room is open', () => owner.room?.isLocked === false);
  const bot = server.context.store.users.first('role', 'bot');
  if (bot) joinRoom(server.context, bot, owner.roomId);
  await until('a bot has the seat that she was invited to', () => owner.room?.players.length === 2);
  expect(await listed(reza)).toMatchObject({ canJoin: false, wasRemoved: true, currentPlayerCount: 1 });
  expect((await join(mina, owner)).status).toBe(200);
  await until('she is there', () => owner.room?.players[1]?.userUuid === mina.id);
  await mina.call('POST', `/games/${game.id}/rooms`, {});
  await until('she went to a room of her own', () => owner.room?.players.length === 1);

  const { games } = server.context.store;
  const chess = games.first('slug', 'chess');
  if (chess) games.put({ ...chess, vip: true });
  for (const [slug, message, code] of [
    ['chess', 'برای ورود به این بازی باید اشتراک فعال داشته باشید', 'SUBSCRIPTION_NEEDED'],
    ['mafia', 'این بازی در دسترس نیست.'],
    ['billiards', 'این بازی در دسترس نیست.'],
  ] as const) {
    const { id } = await findGame(mina, slug);
    expect((await mina.call('POST', `/games/${id}/rooms`, {})).body).toEqual({ message, code });
  }
  if (chess) games.put(chess);
  // A game without a server module.
  expect(await findGame(mina, 'billiards')).toMatchObject({ status: 'coming_soon' });
  expect(game.status).toBe('active');
  const [own] = (await mina.call<RoomListItem[]>('GET', `/games/${game.id}/rooms`)).body.slice(-1);
  seats.push(sit(mina, own?.id ?? ''));
});

test('bots give way to people, and a room whose owner was a bot gets another', async () => {
  const { context } = server;
  const [sara, reza, mina] = people;
  const [first, second] = context.store.users.find('role', 'bot');
  if (!sara || !reza || !mina || !first || !second) throw new Error('Three players and two bots are needed.');
  const game = await findGame(reza, 'quoridor');
  const { id } = createRoom(context, first, game.id, { fake: { windowId: 'none', size: 2 } });
  joinRoom(context, second, id);
  const listed = async (player: TestPlayer) =>
    (await player.call<RoomListItem[]>('GET', `/games/${game.id}/rooms`)).body.find((row) => row.id === id);
  expect(await listed(reza)).toMatchObject({ canJoin: true, currentPlayerCount: 1 });

  const seat = sit(reza, id);
  await until('the newer bot has left', () => seat.room?.players[1]?.userUuid === reza.id);
  expect(seat.room).toMatchObject({ ownerId: first.id, players: [{ userUuid: first.id }, {}] });
  seats.push(seat, sit(sara, id));
  await until('the other one has left', () => seat.room?.players[1]?.userUuid === sara.id);
  expect(seat.room?.ownerId).toBe(reza.id);
  expect(await listed(mina)).toMatchObject({ canJoin: false, currentPlayerCount: 2 });
});

test('an account in a timeout takes no part, and who left a match sees no more of it', async () => {
  const { guest, owner, reza } = await open();
  const timeout = { timeoutUntil: inAnHour(), timeoutReason: 'توهین' };
  server.give(reza, timeout);
  const looks = await reza.call('POST', '/subscriptions/status', { userIds: [reza.id] });
  expect(looks.body).toMatchObject({ statuses: { [reza.id]: false } });
  expect(await errorOf(guest, 'room:unready')).toBe('Forbidden');
  await start([owner, guest]);
  send(guest, 'tic_tac_toe:place', { row: 0, col: 0 });
  await until('the move is refused', () => guest.rejected.length === 1);
  expect(guest.rejected[0]?.reason).toBe('Forbidden');
  expect(await guest.socket.emitWithAck('voice:join', { roomId: guest.roomId })).toEqual({
    error: expect.stringContaining('توهین'),
  });
  server.give(reza, { timeoutUntil: null });

  const seen = async () =>
    (await reza.call<RoomRecord>('GET', `/rooms/${guest.roomId}`)).body.activeMatch?.state;
  expect(await seen()).toEqual(guest.state);
  const { matches } = server.context.store;
  const match = matches.get(guest.matchId);
  if (!match) throw new Error('The match is gone.');
  const players = match.players.map((player) => ({ ...player, hasLeft: player.userUuid === reza.id }));
  matches.put({ ...match, players });
  expect(await seen()).toBeUndefined();
});

test('a match needs everybody to have games left for today', async () => {
  const { guest, owner, reza } = await open();
  server.context.store.dailyStarts.delete(owner.player.id);
  server.context.store.dailyStarts.delete(reza.id);
  limitStarts(1);
  const cancel = async () => {
    for (const { matchId, roomId, socket } of [owner, guest]) {
      socket.emit('game:cancel-request', { roomId, matchId });
    }
    await until('the match is off', () => owner.room?.status === 'waiting');
    guest.socket.emit('room:ready', { roomId: guest.roomId });
    await until('the guest is ready', () => owner.room?.canStart === true);
  };
  await start([owner, guest]);
  await cancel();
  expect(owner.finished[0]?.result).toEqual({ winners: [], losers: [], score: {}, vipScoreUserIds: [] });
  expect(await errorOf(owner, 'room:start-game')).toMatch(/^به سقف 1 بازی روزانه رسیده/);
  server.give(owner.player, { subscriptionUntil: inAnHour() });
  expect(await errorOf(owner, 'room:start-game')).toMatch(/^بازیکن «رضا» به سقف 1 بازی روزانه رسیده/);
  expect(owner.errors.at(-1)?.code).toBe('DAILY_GAME_LIMIT');
  server.give(reza, { subscriptionUntil: inAnHour() });
  await start([owner, guest]);
  await cancel();
});

test('a request that comes again because its answer was lost opens no second room and starts no second match', async () => {
  const [sara, reza] = people;
  if (!sara || !reza) throw new Error('Two people are needed.');
  const game = await findGame(sara, 'tic_tac_toe');
  const open = async (requestId?: string) =>
    (await sara.call<RoomRecord>('POST', `/games/${game.id}/rooms`, { requestId })).body.id;
  const roomId = await open('first');
  await reza.call('POST', `/rooms/${roomId}/join`);
  expect(await open('first')).toBe(roomId);

  const [owner, guest] = [sit(sara, roomId), sit(reza, roomId)];
  seats.push(owner, guest);
  expect(await guest.socket.emitWithAck('room:ready', { roomId })).toBeNull();
  const begin = () => owner.socket.emitWithAck('room:start-game', { roomId, startId: 'start' });
  await begin();
  await begin();
  const { context } = server;
  const match = context.store.matches.get(context.store.rooms.get(roomId)?.matchId ?? '');
  if (!match) throw new Error('No match has started.');
  finishMatch(context, match, null);
  await begin();
  expect(context.store.rooms.get(roomId)?.matchId).toBeNull();
  expect(context.store.dailyStarts.get(sara.id)?.count).toBe(1);
  expect(owner.errors).toEqual([]);
  expect(await open('second')).not.toBe(roomId);
});

test('a match is called off by all its people, also by who lost the connection just now', async () => {
  const { guest, owner, reza } = await open();
  await start([owner, guest]);
  guest.socket.close();
  await until('he is away', () => owner.room?.players[1]?.isConnected === false);
  owner.socket.emit('game:cancel-request', { roomId: owner.roomId, matchId: owner.matchId });
  await until('she has voted', () => owner.room?.players[0]?.cancelRequested === true);
  expect(owner.room?.status).toBe('in_game');

  reload(guest, reza);
  await until('he is back', () => guest.room?.status === 'in_game');
  guest.socket.emit('game:cancel-request', { roomId: guest.roomId, matchId: guest.matchId });
  await until('the match is off', () => owner.room?.status === 'waiting');
});

test('a bot among people keeps them in no match and gets no room of theirs; nobody enters a running match', async () => {
  for (const person of people) server.give(person, { subscriptionUntil: inAnHour() });
  const { guest, mina, owner, reza } = await open('ludo');
  const { context } = server;
  const { roomId } = owner;
  const bot = context.store.users.first('role', 'bot');
  if (!bot) throw new Error('There are no bots.');
  await guest.socket.emitWithAck('room:leave', { roomId });
  joinRoom(context, bot, roomId);
  setReady(context, roomOrRefuse(context, roomId), bot.id, true);
  reload(guest, reza);
  await until('he is back', () => guest.room?.players.length === 3);
  guest.socket.emit('room:ready', { roomId });
  await until('everybody is ready', () => guest.room?.canStart === true);

  await start([owner, guest]);
  expect((await join(mina, owner)).body.message).toBe('Cannot join a game in progress');
  for (const { matchId, socket } of [owner, guest]) socket.emit('game:cancel-request', { roomId, matchId });
  await until('the match is off', () => owner.finished.length > 0);
  guest.socket.close();
  await until('he is away', () => owner.room?.players.some(({ isConnected }) => !isConnected) === true);
  await owner.socket.emitWithAck('room:leave', { roomId });
  expect(roomOrRefuse(context, roomId)).toMatchObject({
    ownerId: reza.id,
    members: [{ userId: bot.id }, { userId: reza.id }],
  });
});

test('a bot that comes or goes while the owner starts the match does not hold him up', async () => {
  const { context } = server;
  const [first, second] = context.store.users.find('role', 'bot');
  if (!first || !second) throw new Error('Two bots are needed.');
  for (const person of people) server.give(person, { subscriptionUntil: inAnHour() });
  const { owner, reza } = await open('ludo');
  const { roomId } = owner;
  joinRoom(context, first, roomId);
  setReady(context, roomOrRefuse(context, roomId), first.id, true);
  await until('everybody is ready', () => owner.room?.canStart === true);
  leaveRoom(context, { id: roomId }, first.id);
  joinRoom(context, second, roomId);
  await start([owner]);
  expect(owner.errors).toEqual([]);
  expect(owner.state?.players.map(({ id }) => id)).toEqual([owner.player.id, reza.id, second.id]);
});

test('a match waits for newcomers until they have played one to its end, or have lost points by leaving', async () => {
  const veteran = people[1];
  const newcomer = await signIn(server, '+989173330009', 'نیما');
  if (!veteran) throw new Error('Two players are needed.');
  const { gameScores, matches } = server.context.store;
  const { id: gameId } = await findGame(veteran, 'chess');
  gameScores.put({ id: scoreKey(veteran.id, gameId), userId: veteran.id, gameId, score: 10 });
  const decided = { winners: [veteran.id], losers: [newcomer.id] };
  const newcomersSeen: (boolean | undefined)[][] = [];
  for (const ending of [null, decided, decided]) {
    const table = await openRoom([newcomer, veteran], 'chess');
    seats.push(...table);
    const gates: LoadingGate[] = [];
    table[1]?.socket.on('game:loading-state', (gate: LoadingGate) => gates.push(gate));
    await start(table);
    expect(table[0]?.state).toMatchObject({ currentTurnUserId: expect.any(String) });
    newcomersSeen.push(gates[0]?.players.map(({ isNewcomer }) => isNewcomer) ?? []);
    const match = matches.get(table[0]?.matchId ?? '');
    if (match) finishMatch(server.context, match, ending);
    for (const { roomId, socket } of table) await socket.emitWithAck('room:leave', { roomId });
  }
  expect(newcomersSeen).toEqual([[true, false], [true, false], []]);

  const { guest, mina, owner } = await open('chess');
  await start([owner, guest]);
  await owner.socket.emitWithAck('game:leave', { roomId: owner.roomId, matchId: owner.matchId });
  await guest.socket.emitWithAck('room:leave', { roomId: guest.roomId });
  const table = await openRoom([owner.player, mina], 'chess');
  seats.push(...table);
  const gates: LoadingGate[] = [];
  table[1]?.socket.on('game:loading-state', (gate: LoadingGate) => gates.push(gate));
  await start(table);
  expect(gates[0]?.players.map(({ isNewcomer }) => isNewcomer)).toEqual([false, true]);
});

test('behind the loading gate nobody moves; it opens when all have loaded the game', async () => {
  const { guest, owner } = await open('football');
  const gates: LoadingGate[] = [];
  owner.socket.on('game:loading-state', (gate: LoadingGate) => gates.push(gate));
  await start([owner, guest]);
  const { matchId, roomId } = owner;
  send(owner, 'tic_tac_toe:place', { row: 0, col: 0 });
  await until('it is refused', () => owner.rejected.length === 1);
  expect(owner.rejected[0]?.reason).toBe('Match intro is still running');
  for (const seat of [owner, owner, guest]) seat.socket.emit('game:client-ready', { roomId, matchId });
  await until('the gate is open', () => gates.at(-1)?.phase === 'started');
  expect(gates.map(({ players }) => players.filter(({ isReady }) => isReady).length)).toEqual([0, 1, 2, 2]);
  expect(owner.heard.slice(-2)).toEqual(['game:events', 'game:loading-state']);
  expect(owner.state).toMatchObject({ currentTurnUserId: owner.player.id });

  await owner.socket.emitWithAck('game:leave', { roomId, matchId });
  const next = await open('football');
  await start([next.owner, next.guest]);
  await next.guest.socket.emitWithAck('game:leave', {
    roomId: next.guest.roomId,
    matchId: next.guest.matchId,
  });
  await until('nobody waits for who left', () => next.owner.finished.length === 1);
});
