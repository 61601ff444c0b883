/*
 * Plays whole rooms and matches for tests, over HTTP calls and one socket per client. `openRoom`
 * lets the first player open a room, seats the others and waits until it can start; `start` begins
 * a match in it, and `send` or `move` plays on. The socket handlers write what arrives into the
 * shared `Seat` objects, and the waiting functions poll these seats through `until` instead of
 * listening themselves. Two helpers change the server's store directly, for conditions that a
 * client cannot bring about quickly.
 */
import type { Socket } from 'socket.io-client';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type {
  GameEventsMessage,
  GameFinishedMessage,
  GameRejectedMessage,
  GameState,
  GameSyncMessage,
  RoomErrorMessage,
  RoomGameStartedMessage,
} from '#rules/records/match.ts';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord, RoomSettings } from '#rules/records/room.ts';
import type { TestPlayer, TestServer } from '../testPlayer.ts';

/** A test client in a room: it keeps what the server sent, as the real client does, and reads no tutorial. */
export interface Seat {
  player: TestPlayer;
  socket: Socket;
  roomId: string;
  room: RoomRecord | null;
  matchId: string;
  version: number;
  state: GameState | null;
  /** The match waits until newcomers have read its tutorial. */
  isTutorialOpen: boolean;
  /** Names of all received messages, in order. */
  heard: string[];
  /** Number of received states for each accepted action, by action id. */
  confirmed: Map<string, number>;
  rejected: GameRejectedMessage[];
  errors: RoomErrorMessage[];
  finished: GameFinishedMessage[];
}

/**
 * Binds all handlers to the socket that the seat holds at the time of the call, so a seat with a
 * new socket has to pass through here again.
 */
function listen(seat: Seat) {
  const { socket } = seat;
  // Match id, state and version change together, so a move sent afterwards names the version of
  // the state the seat holds.
  const take = (message: { matchId: string; state: GameState; version: number }) => {
    Object.assign(seat, { matchId: message.matchId, state: message.state, version: message.version });
  };
  socket.onAny((name: string) => seat.heard.push(name));
  // Socket.IO fires `connect` again after a reconnection, so the seat then joins its room anew
  // without help from the test.
  socket.on('connect', () => socket.emit('room:join', { roomId: seat.roomId }));
  socket.on('room:state', (room: RoomRecord) => {
    seat.room = room;
  });
  socket.on('room:game-started', (message: RoomGameStartedMessage) => {
    const { gameSlug, initialState, loadingGate = false, matchId, version = 0 } = message;
    take({ matchId, version, state: initialState });
    // Both conditions count: a match without a loading gate, or a game without a first tutorial,
    // leaves the seat free to play at once. Otherwise the seat reports itself ready and stays
    // marked until the first `game:events` arrives.
    seat.isTutorialOpen = loadingGate && firstTutorialOf(gameSlug) !== undefined;
    if (seat.isTutorialOpen) socket.emit('game:client-ready', { roomId: seat.roomId, matchId });
  });
  socket.on('game:sync', (message: GameSyncMessage) => take(message));
  socket.on('game:events', (message: GameEventsMessage) => {
    // This message names its version `toVersion`, the one reached after its events; `take` needs
    // it as `version`.
    take({ ...message, version: message.toVersion });
    seat.isTutorialOpen = false;
    // Events without an action id, which no client's action can be waiting for, are not counted.
    for (const { actionId } of message.events) {
      if (actionId) seat.confirmed.set(actionId, (seat.confirmed.get(actionId) ?? 0) + 1);
    }
  });
  socket.on('game:rejected', (message: GameRejectedMessage) => seat.rejected.push(message));
  socket.on('room:error', (message: RoomErrorMessage) => seat.errors.push(message));
  socket.on('game:finished', (message: GameFinishedMessage) => seat.finished.push(message));
}

/**
 * The handlers are attached in the same turn in which the socket is made, so its first `connect`
 * is not missed.
 */
export function sit(player: TestPlayer, roomId: string): Seat {
  const seat: Seat = {
    player,
    socket: player.connect(),
    roomId,
    room: null,
    matchId: '',
    version: 0,
    state: null,
    isTutorialOpen: false,
    heard: [],
    confirmed: new Map(),
    rejected: [],
    errors: [],
    finished: [],
  };
  listen(seat);
  return seat;
}

/** A new test client of the same player, without any state. */
export function reload(seat: Seat, player = seat.player) {
  // The old socket closes first, so that it no longer writes into the seat. `listen` comes last
  // because it reads the new socket from the seat. Match id, `heard`, `confirmed` and the lists of
  // rejections, errors and results outlive the reload.
  seat.socket.close();
  Object.assign(seat, { player, socket: player.connect(), room: null, state: null, version: 0 });
  listen(seat);
}

/**
 * Checks before it first sleeps, so a condition that already holds costs no delay. Then it looks
 * every 5 ms and throws once the patience is used up, with `what` completing the sentence of the
 * error.
 */
export async function until(what: string, isTrue: () => boolean, patienceMs = 25_000) {
  const end = Date.now() + patienceMs;
  while (!isTrue()) {
    if (Date.now() > end) throw new Error(`Waited in vain until ${what}.`);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
}

export async function findGame(player: TestPlayer, slug: string): Promise<GameListItem> {
  const games = (await player.call<GameListItem[]>('GET', '/games')).body;
  const game = games.find((record) => record.slug === slug);
  if (!game) throw new Error(`No game ${slug}`);
  return game;
}

/** Lets everybody play every game, all day. `withBots`: bots take seats that stay free. */
export function openAllGames({ context }: Pick<TestServer, 'context'>, withBots = false) {
  const { games, playSettings } = context.store;
  const bots = { ...botDefaults, autoJoinEnabled: withBots };
  playSettings.put({ id: 'play', freeDailyGameLimit: 1000, bots });
  // The list is copied before the first `put`, so the loop does not walk a collection that it is
  // changing.
  for (const game of [...games.all()]) games.put({ ...game, vip: false, superVip: false });
}

/**
 * The first player becomes the owner; the returned seats keep the order of `players`, on which
 * `start` relies.
 */
export async function openRoom(players: TestPlayer[], slug: string, settings: RoomSettings = {}) {
  const [owner, ...guests] = players;
  if (!owner) throw new Error('A room needs an owner.');
  const game = await findGame(owner, slug);
  const { id } = (await owner.call<RoomRecord>('POST', `/games/${game.id}/rooms`, {})).body;
  for (const guest of guests) await guest.call('POST', `/rooms/${id}/join`, {});
  const seats = players.map((player) => sit(player, id));
  // Each seat must hold a room state that shows every player connected. A seat that has received
  // none yet has `room` null and counts as not there.
  await until('everybody is connected', () =>
    seats.every(({ room }) => room?.players.every(({ isConnected }) => isConnected)),
  );
  seats[0]?.socket.emit('room:update-settings', { roomId: id, name: 'میز', settings });
  for (const { socket } of seats.slice(1)) socket.emit('room:ready', { roomId: id });
  // The owner's copy of the room decides, as the owner is the one who starts the game.
  await until('everybody is ready', () => seats[0]?.room?.canStart === true);
  return seats;
}

export async function start(seats: Seat[]) {
  const [owner] = seats;
  // A room can play several matches, so a seat counts as started only when its match id differs
  // from the owner's previous one. Before the first match that is the empty string.
  const before = owner?.matchId;
  owner?.socket.emit('room:start-game', { roomId: owner.roomId });
  await until('the match runs', () =>
    seats.every(({ isTutorialOpen, matchId }) => matchId !== before && !isTutorialOpen),
  );
}

/** Lets the running match have begun some time ago: who leaves right after the start hands nobody a victory. */
export function letTimePass({ context }: TestServer, matchId: string) {
  const { matches } = context.store;
  const match = matches.get(matchId);
  // Moves the end 20 seconds nearer, which makes the match look 20 seconds older: an `endsAt` of
  // 100,000 becomes 80,000. A match without an end stays as it is.
  if (match?.endsAt) matches.put({ ...match, endsAt: match.endsAt - 20_000 });
}

/**
 * Not every game state has a `currentTurnUserId`; for those, and before any state has arrived, the
 * answer is false.
 */
export const isTurnOf = ({ state }: Seat, userId: string) =>
  state !== null && 'currentTurnUserId' in state && state.currentTurnUserId === userId;

/**
 * Shared by all seats, so two clients never produce the same action id by counting.
 */
let lastAction = 0;

/** Sends a move without waiting for its answer and returns its id. */
export function send(seat: Seat, type: string, payload?: unknown, given: object = {}): string {
  lastAction += 1;
  const actionId = `action-${lastAction}`;
  const { matchId, roomId, version: baseVersion } = seat;
  // `given` comes last and can replace any field, for example to repeat an old `actionId` or claim
  // an outdated `baseVersion`. The id is therefore returned from the finished message.
  const message = { roomId, matchId, type, payload, actionId, baseVersion, ...given };
  seat.socket.emit('game:action', message);
  return message.actionId;
}

/**
 * Waits until every seat, not only the sender's, has received an event with this action's id. A
 * rejected move never gets there and ends in the timeout of `until`.
 */
export async function move(seats: Seat[], seat: Seat, type: string, payload: object) {
  const actionId = send(seat, type, payload);
  await until(`everybody sees ${JSON.stringify(payload)}`, () =>
    seats.every(({ confirmed }) => confirmed.has(actionId)),
  );
}
