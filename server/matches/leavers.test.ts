/*
 * Checks what a player who leaves a match gets, and what those who stay get, across several games.
 * The tests share one server and four players, while each table replaces the seats that the
 * helpers read. A test seats the players, often forces a state through the match module instead of
 * playing up to it, lets somebody leave and then compares the stored results. As results and daily
 * starts pile up over the tests, only the latest result counts and starts are compared with an
 * earlier reading.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { LudoState } from '#rules/ludo/ludo.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GamePlayer, GameState } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import type { HokmServerState } from '../games/hokm/hokm.ts';
import { readResults } from '../players/results.ts';
import { letTimePass, openAllGames, openRoom, type Seat, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { advance, announceState } from './match.ts';

let server: TestServer;
let players: TestPlayer[];
let seats: Seat[];

beforeAll(async () => {
  server = await startTestServer();
  openAllGames(server);
  const phones = ['+989171180001', '+989171180002', '+989171180003', '+989171180004'];
  players = await Promise.all(phones.map((phone) => signIn(server, phone)));
});
afterAll(() => server.close());

async function play(slug: string, count = players.length) {
  seats = await openRoom(players.slice(0, count), slug);
  await start(seats);
  // Every seat must report, or the gate would stay shut until its deadline; while it is shut,
  // actions are refused.
  for (const { matchId, roomId, socket } of seats) socket.emit('game:client-ready', { roomId, matchId });
  await until('play has begun', () => server.context.store.matches.get(matchId())?.gate === null);
}

/**
 * Looked up at each call because every new table replaces the seats. Without a seat the empty id
 * finds no match.
 */
const matchId = () => seats[0]?.matchId ?? '';

async function leave(seat: number) {
  const { roomId, socket } = seats[seat] ?? {};
  // The acknowledgement shows that the server has dealt with the leave, so the next step meets its
  // effects.
  await socket?.emitWithAck('game:leave', { roomId, matchId: matchId() });
}

/** Puts the running match into another state. */
function change<State extends GameState>(next: (state: State) => State) {
  const { context } = server;
  const match = context.store.matches.get(matchId());
  if (!match) throw new Error('No match is running.');
  const changed = advance(context, match, next(match.state as State));
  // The match is stored before it is announced, because what follows is scheduled from the stored
  // match and not from the one passed here.
  announceState(context, context.store.matches.put(changed), { type: 'test.change' });
}

/** Each player's points and outcome, in seat order. */
async function results() {
  // The first seat is left out of the wait: it is mostly the one that leaves, and a leaver may
  // never be sent the result.
  const [, ...others] = seats;
  await until('the match has its result', () => others.some(({ finished }) => finished.length > 0));
  for (const { socket } of seats) socket.close();
  return players.map(({ id }) => {
    // Goes through all four players even at a table for two. The last two rows then come from
    // earlier matches, which is why such tests keep only the first two.
    const last = readResults(server.context.store, id).at(-1);
    return [last?.score, last?.outcome];
  });
}

interface LastStanding extends GameState {
  /** Only in hot potato. */
  bombHolderUserId?: UserId | null;
  players: (GamePlayer & { isAlive: boolean })[];
  eliminatedIds: string[];
}

test.each(['hot_potato', 'table_arena'])(
  '%s: who leaves in play gets nothing, who was out keeps his points',
  async (slug) => {
    await play(slug);
    const fall = (seat: number) =>
      change<LastStanding>((state) => {
        const id = players[seat]?.id ?? '';
        const left = state.players.map((player) =>
          player.id === id ? { ...player, isAlive: false } : player,
        );
        // The match ends with one player standing. Seat 0 is out by leaving, so the fall of seat 1
        // leaves two alive and that of seat 2 leaves one, which sets 'finished'.
        const isOver = left.filter(({ isAlive }) => isAlive).length === 1;
        const status = isOver ? 'finished' : state.status;
        return { ...state, status, players: left, eliminatedIds: [...state.eliminatedIds, id] };
      });
    await leave(0);
    fall(1);
    await leave(1);
    fall(2);
    expect(await results()).toEqual([
      [0, 'lost'],
      [15, 'lost'],
      [15, 'lost'],
      [30, 'won'],
    ]);
    // The result lists the players from the winner down to the first who went, here seats 3, 2, 1,
    // 0, the reverse of the seat order.
    const shown = seats[3]?.finished[0]?.players?.map(({ userUuid }) => userUuid);
    expect(shown).toEqual(players.map(({ id }) => id).reverse());
  },
);

test('hokm: who leaves stands as having called it off, even when his team wins, and keeps his name but not his cards', async () => {
  await play('hokm_pasoor');
  await leave(0);
  const { heard = [], roomId, socket } = seats[0] ?? {};
  socket?.emit('game:sync-request', { roomId, matchId: matchId() });
  // Besides leaving the room, this acknowledged request gives an answer to the sync request before
  // it time to arrive, so that its absence means something.
  await socket?.emitWithAck('room:leave', { roomId });
  expect(heard).not.toContain('game:sync');
  const room = await players[1]?.call<RoomRecord>('GET', `/rooms/${seats[1]?.roomId}`);
  expect(room?.body.activeMatch?.leavers).toMatchObject([{ userUuid: players[0]?.id, fullName: 'بازیکن' }]);
  // The leaver's own team is made the winner. Seat 2, his partner, has then won and seats 1 and 3
  // have lost, while he himself still gets 'cancelled'. The finish lies a minute back so that the
  // result need not wait while a final board is shown.
  change<HokmServerState>((state) => ({
    ...state,
    status: 'finished',
    matchWinnerTeam: state.players.find(({ id }) => id === players[0]?.id)?.team ?? null,
    finishedAt: new Date(Date.now() - 60_000).toISOString(),
  }));
  const outcomes = (await results()).map(([, outcome]) => outcome);
  expect(outcomes).toEqual(['cancelled', 'lost', 'won', 'lost']);
});

test('ludo: a bot that plays on for an absent player wins nothing for him', async () => {
  await play('ludo');
  const version = () => server.context.store.matches.get(matchId())?.version;
  const before = version();
  await leave(0);
  // Otherwise the move that another player is sending just now would be refused.
  expect(version()).toBe(before);
  // Only the absent player's tokens are moved ahead, which decides the match for the bot in his
  // place. He still gets 0 points, and nobody else is named the winner.
  change<LudoState & { finishedAt: number | null }>((state) => ({
    ...state,
    status: 'finished',
    finishedAt: Date.now() - 60_000,
    players: state.players.map((player) => ({
      ...player,
      tokens: player.tokens.map((token) => ({ ...token, progress: player.id === players[0]?.id ? 56 : -1 })),
    })),
  }));
  expect(await results()).toEqual([
    [0, 'lost'],
    [15, 'lost'],
    [15, 'lost'],
    [10, 'lost'],
  ]);
});

test('who was out keeps his points, though only bots are left when he leaves', async () => {
  await play('hot_potato');
  const { matches, rooms } = server.context.store;
  const match = matches.get(matchId());
  const room = rooms.get(seats[0]?.roomId ?? '');
  if (!match || !room) throw new Error('No match is running.');
  const isBot = (id: string) => id !== players[0]?.id;
  // Room and match each keep their own bot flag, so both are changed. This comes before the state
  // is changed, which starts from the stored match and so carries the flags along.
  rooms.put({ ...room, members: room.members.map((seat) => ({ ...seat, isBot: isBot(seat.userId) })) });
  matches.put({ ...match, players: match.players.map((seat) => ({ ...seat, isBot: isBot(seat.userUuid) })) });
  change<LastStanding>((state) => ({
    ...state,
    players: state.players.map((player) => ({ ...player, isAlive: isBot(player.id) })),
    eliminatedIds: [players[0]?.id ?? ''],
    bombHolderUserId: players[1]?.id ?? null,
  }));
  await leave(0);
  // He was the first one out and keeps 10 points for it. With no person left, the room is gone as
  // well.
  expect((await results())[0]).toEqual([10, 'lost']);
  expect(rooms.get(room.id)).toBeUndefined();
});

const startsToday = () =>
  players.slice(0, 2).map(({ id }) => server.context.store.dailyStarts.get(id)?.count ?? 0);

test('who leaves the lobby just as the match starts loses nothing; later he stays, or pays for it', async () => {
  const before = startsToday();
  const leaveLobby = async (onlyWaiting: boolean) =>
    seats[0]?.socket.emitWithAck('room:leave', { roomId: seats[0].roomId, onlyWaiting });
  seats = await openRoom(players.slice(0, 2), 'chess');
  await start(seats);
  expect(await leaveLobby(true)).toEqual({ ok: true });
  expect((await results()).slice(0, 2)).toEqual([
    [0, 'cancelled'],
    [0, 'cancelled'],
  ]);
  // The start counts against the one who left but not against the one who stayed: from 2 and 5 the
  // counts would go to 3 and 5.
  expect(startsToday()).toEqual([(before[0] ?? 0) + 1, before[1]]);

  seats = await openRoom(players.slice(0, 2), 'chess');
  await start(seats);
  const { matches } = server.context.store;
  const match = matches.get(matchId());
  // Moves the start three seconds back instead of waiting. A leave meant only for the lobby is
  // then refused and the match goes on, whereas an unconditional leave costs 100 points.
  if (match) matches.put({ ...match, startedAt: match.startedAt - 3000 });
  expect(await leaveLobby(true)).toMatchObject({ ok: false, code: 'MATCH_HAS_BEGUN' });
  expect(matches.get(matchId())).toBeDefined();
  expect(await leaveLobby(false)).toEqual({ ok: true });
  expect((await results())[0]).toEqual([-100, 'cancelled']);
});

// The second value is what the leaver's early exit costs him: 100 points in quoridor, nothing in
// hot potato. The other player gets 0 in both.
test.each([
  ['quoridor', -100],
  ['hot_potato', 0],
])('%s: who leaves within ten seconds of the start hands nobody a victory', async (slug, penalty) => {
  const before = startsToday();
  await play(slug, 2);
  await leave(0);
  expect((await results()).slice(0, 2)).toEqual([
    [penalty, 'cancelled'],
    [0, 'cancelled'],
  ]);
  expect(startsToday()).toEqual([(before[0] ?? 0) + 1, before[1]]);
  expect(seats[1]?.finished[0]?.notice).toMatch('لغو شد');

  await play(slug, 2);
  // The same leave is repeated once the early phase is over, and now the one who stays wins.
  letTimePass(server, matchId());
  await leave(0);
  expect((await results())[1]?.[1]).toBe('won');
});

test('votes to cancel do not take back a match that is decided', async () => {
  await play('ludo');
  change<LudoState & { finishedAt: number | null }>((state) => ({
    ...state,
    status: 'finished',
    finishedAt: Date.now(),
    players: state.players.map((player) => ({
      ...player,
      tokens: player.tokens.map((token) => ({ ...token, progress: player.id === players[1]?.id ? 43 : -1 })),
    })),
  }));
  for (const { roomId, socket } of seats) socket.emit('game:cancel-request', { roomId, matchId: matchId() });
  expect((await results()).map(([, outcome]) => outcome)).toEqual(['lost', 'won', 'lost', 'lost']);
});
