import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { readResults } from '../players/results.ts';
import { Refusal } from '../refusal.ts';
import { createRoom, joinRoom } from '../rooms/entry.ts';
import {
  findGame,
  move,
  openAllGames,
  openRoom,
  type Seat,
  send,
  sit,
  start,
  until,
} from '../rooms/testTable.ts';
import { scoreKey } from '../store/games.ts';
import type { Match } from '../store/rooms.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';
import { proceedNow } from './match.ts';

const broken = vi.hoisted(() => ({ name: '', error: new Error('broken'), calls: 0 }));
vi.mock('../games/quoridor/quoridor.ts', async (original) => {
  const { quoridor } = await original<typeof import('../games/quoridor/quoridor.ts')>();
  const breakable = ([name, run]: [string, unknown]) => [
    name,
    (...input: unknown[]) => {
      if (name === broken.name) {
        broken.calls += 1;
        throw broken.error;
      }
      return typeof run === 'function' && run(...input);
    },
  ];
  const view = (state: unknown) => state;
  return { quoridor: Object.fromEntries(Object.entries({ view, ...quoridor }).map(breakable)) };
});
vi.mock('../rooms/timing.ts', async (original) => ({
  ...(await original<typeof import('../rooms/timing.ts')>()),
  botThinkingMs: { least: 0, most: 1 },
}));

let server: TestServer;
let people: TestPlayer[];
let seats: Seat[];
beforeAll(async () => {
  server = await startTestServer();
  openAllGames(server);
  people = [await signIn(server, '+989171140001'), await signIn(server, '+989171140002')];
});
beforeEach(() => {
  const { gameScores, games } = server.context.store;
  // They are no newcomers, for whose tutorial a match would wait.
  for (const { id: gameId } of games.all()) {
    for (const { id: userId } of people) {
      gameScores.put({ id: scoreKey(userId, gameId), userId, gameId, score: 10 });
    }
  }
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(async () => {
  broken.name = '';
  vi.restoreAllMocks();
  for (const { roomId, socket } of seats) {
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

async function play(slug: string) {
  seats = await openRoom(people, slug);
  await start(seats);
  const [sara, reza] = seats;
  if (!sara || !reza) throw new Error('Two players are needed.');
  for (const { matchId, roomId, socket } of seats) socket.emit('game:client-ready', { roomId, matchId });
  await until('play has begun', () => server.context.store.matches.get(sara.matchId)?.gate === null);
  return { sara, reza };
}

const leave = ({ matchId, roomId, socket }: Seat) => socket.emitWithAck('game:leave', { roomId, matchId });

/** Changes the running match in the store and lets it go on from there. */
function change({ matchId }: Seat, next: (match: Match) => Partial<Match>) {
  const { matches } = server.context.store;
  const match = matches.get(matchId);
  if (!match) throw new Error('No match is running.');
  matches.put({ ...match, ...next(match) });
  proceedNow(server.context, matchId);
}

const longAgo = new Date(0).toISOString();
const runOut = ({ state }: Match) => ({ state: { ...state, turnStartedAt: longAgo } });
const forward = ['quoridor:move', { to: { row: 7, col: 4 } }] as const;

type Step = (table: { sara: Seat; reza: Seat }) => unknown;
const steps: Record<string, Step> = {
  view: ({ sara }) => send(sara, ...forward),
  ending: ({ sara }) => change(sara, runOut),
  dueAt: ({ sara }) => send(sara, ...forward),
  onDue: ({ sara }) => change(sara, runOut),
  onTimeLimit: ({ sara }) => change(sara, () => ({ endsAt: 1 })),
  botTurn: ({ sara }) =>
    change(sara, ({ players }) => ({ players: players.map((player) => ({ ...player, isBot: true })) })),
  leave: ({ reza }) => leave(reza),
};

async function expectCancelled(sara: Seat) {
  await until('it is cancelled', () => sara.finished.length > 0);
  expect(sara.finished[0]).toMatchObject({
    result: { winners: [], losers: [], score: {} },
    notice: expect.stringContaining('خطایی'),
  });
  expect(console.error).toHaveBeenCalledOnce();
  const { store } = server.context;
  expect(store.matches.size).toBe(0);
  expect(store.rooms.get(sara.roomId)?.matchId).toBeNull();
  for (const { id } of people) {
    expect(readResults(store, id).at(-1)).toMatchObject({ outcome: 'cancelled', score: 0 });
  }
}

test.each(Object.entries(steps))(
  'a match whose %s fails is cancelled, and nobody is held in it',
  async (name, step) => {
    const table = await play('quoridor');
    broken.name = name;
    await step(table);
    await expectCancelled(table.sara);
  },
);

test.each<[string, Step]>([
  ['somebody leaves', ({ reza }) => leave(reza)],
  [
    'the gun fires by itself',
    ({ sara }) => change(sara, (match) => ({ state: { ...match.state, firesAt: 1 } })),
  ],
])('a table arena match of an older version ends when %s', async (_, step) => {
  const table = await play('table_arena');
  change(table.sara, ({ state }) => {
    const { playedIds, ...old } = { playedIds: [], ...state };
    return { state: Object.assign(old, { gunPickedUp: true }) };
  });
  await step(table);
  await until('it is over', () => table.sara.finished.length > 0);
});

test.each(['create', 'begin', 'view'])(
  'a start whose %s fails is refused, and the next one works',
  async (name) => {
    seats = await openRoom(people, 'quoridor');
    const [sara] = seats;
    broken.name = name;
    sara?.socket.emit('room:start-game', { roomId: sara.roomId });
    await until('it is refused', () => sara?.errors.length === 1);
    broken.name = '';
    await start(seats);
  },
);

test('a bot whose game fails at its start tells its guest once, and other bots begin theirs', async () => {
  const { context } = server;
  const { rooms, users } = context.store;
  broken.name = 'create';
  const [bot, otherBot] = users.find('role', 'bot');
  const hosts = [
    ['quoridor', bot],
    ['tic_tac_toe', otherBot],
  ] as const;
  seats = [];
  for (const [index, [slug, host]] of hosts.entries()) {
    const player = people[index];
    const guest = users.get(player?.id ?? '');
    if (!player || !guest || !host) throw new Error('A bot and a guest are needed.');
    const { id } = createRoom(context, host, (await findGame(player, slug)).id);
    joinRoom(context, guest, id);
    const seat = sit(player, id);
    seats.push(seat);
    await until('the guest is here', () => seat.room !== null);
    seat.socket.emit('room:ready', { roomId: id });
  }
  const [sara, reza] = seats;
  await until('the other match runs', () => reza?.matchId !== '');
  expect(sara?.errors).toMatchObject([{ message: 'Realtime room action failed' }]);
  expect(console.error).toHaveBeenCalledOnce();

  broken.name = '';
  sara?.socket.emit('room:ready', { roomId: sara.roomId });
  await until('the match runs after all', () => sara?.matchId !== '');
  expect(rooms.get(sara?.roomId ?? '')?.matchId).toBe(sara?.matchId);
});

test('a move that fails is refused, and the match goes on', async () => {
  const { sara } = await play('quoridor');
  broken.name = 'apply';
  send(sara, ...forward);
  await until('it is refused', () => sara.rejected.length > 0);
  broken.name = '';
  await move(seats, sara, ...forward);
});

test.each([
  ['fails', new Error('broken'), 1],
  ['comes too late', new Refusal('Not your turn'), 0],
])("when a bot's move %s the clock of the turn moves for it", async (_, error, complaints) => {
  const { sara } = await play('quoridor');
  const { version } = sara;
  vi.spyOn(server.context.moveSearch, 'find').mockResolvedValue({ type: 'quoridor:move' });
  Object.assign(broken, { name: 'apply', error, calls: 0 });
  change(sara, ({ players }) => ({
    players: players.map((player) => ({ ...player, isBot: player.userUuid === sara.player.id })),
  }));
  await until('it has tried', () => broken.calls > 0);
  expect(console.error).toHaveBeenCalledTimes(complaints);
  change(sara, runOut);
  await until('its pawn has moved', () => sara.version > version);
  expect(sara.finished).toEqual([]);
});
