/*
 * Plays a whole match on a test server and checks which cards each person was told. `watch` wraps
 * the four players and a stranger, so that replies and socket events pass through `note`, which
 * sorts the cards by where they stood. The match is driven by the hard bot from the state in the
 * server's store, and that state also supplies the true hands for the final comparison. The
 * wrapping has to come before the room is opened, or early messages would go unrecorded.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { z } from 'zod';
import type { HokmCardId } from '#rules/hokm/cards.ts';
import type { HokmState } from '#rules/hokm/hokm.ts';
import { cardKey } from '#rules/sharedRules.ts';
import { openRoom, type Seat, send, sit, start, until } from '../../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../../testPlayer.ts';
import { type HokmServerState, hokm } from './hokm.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const cardShape = z.object({ rank: z.string(), suit: z.string() });
/**
 * Finds ids inside longer strings as well, such as "A_clubs" in a sentence or in JSON text.
 */
const cardIdPattern = /\b(?:10|[2-9AJQK])_(?:clubs|diamonds|hearts|spades)\b/g;

interface Told {
  hand: Set<HokmCardId>;
  table: Set<HokmCardId>;
  /** Cards that the player must not receive. */
  elsewhere: Set<HokmCardId>;
}

/** Collects every card of a message or response with its path. */
function note(told: Told, value: unknown, place: keyof Told = 'elsewhere') {
  if (typeof value === 'string') for (const id of value.match(cardIdPattern) ?? []) told[place].add(id);
  if (typeof value !== 'object' || value === null) return;
  const card = cardShape.safeParse(value).data;
  // Cards written as objects are turned into ids, so both forms end up in the same set.
  if (card) told[place].add(cardKey(card));
  for (const [key, part] of Object.entries(value)) {
    // Anything below one of these keys inherits its place, so a card deep inside `currentTrick`
    // still counts as on the table. Under other keys the place stays as it was, at first
    // `elsewhere`.
    const inner = key === 'myHand' ? 'hand' : key === 'currentTrick' || key === 'lastPlay' ? 'table' : place;
    note(told, part, inner);
  }
}

/** Records everything that the server sends to the player from now on. */
function watch(player: TestPlayer) {
  const told: Told = { hand: new Set(), table: new Set(), elsewhere: new Set() };
  // Only `call` and `connect` are replaced. The caller gets the real reply and socket, so the
  // player behaves as before.
  const watched: TestPlayer = {
    ...player,
    async call<Answer>(method: string, path: string, body?: unknown) {
      const reply = await player.call<Answer>(method, path, body);
      note(told, reply.body);
      return reply;
    },
    connect() {
      const socket = player.connect();
      // Listens to events of any name, so a newly added event is covered without changing this
      // test.
      socket.onAny((_name, ...messages) => note(told, messages));
      return socket;
    },
  };
  return { player: watched, told };
}

async function askEverything(player: TestPlayer, { matchId, roomId }: Seat) {
  const paths = ['/games', `/rooms/${roomId}`, '/games/results/recent', '/auth/me', '/notifications'];
  const games = await player.call<{ id: string; slug: string }[]>('GET', '/games');
  const game = games.body.find(({ slug }) => slug === 'hokm_pasoor');
  await Promise.all([...paths, `/games/${game?.id}/rooms`].map((path) => player.call('GET', path)));
  const socket = player.connect();
  socket.emit('room:join', { roomId });
  socket.emit('game:sync-request', { roomId, matchId });
  // The two messages above ask for no acknowledgement. This one does, which gives the test
  // something to wait for before it closes the socket.
  await socket.emitWithAck('room:leave', { roomId: 'none' });
  socket.close();
}

test('a hand is told to its owner only, through a whole match', async () => {
  const people = [];
  for (const digit of [1, 2, 3, 4, 5]) people.push(watch(await signIn(server, `+98917444000${digit}`)));
  // Reversed, the last person to sign in comes first and becomes the stranger; the other four
  // play.
  const [stranger, ...players] = people.reverse();
  if (!stranger) throw new Error('Nobody watches.');
  const seats = await openRoom(
    players.map(({ player }) => player),
    'hokm_pasoor',
  );
  const [first] = seats;
  if (!first) throw new Error('Nobody sits at the table.');
  const watching = sit(stranger.player, first.roomId);
  await start(seats);

  const { matches } = server.context.store;
  const readState = () => matches.get(first.matchId)?.state as HokmServerState | undefined;
  const dealt = new Map<string, HokmCardId[]>();
  for (let state = readState(); state && !hokm.ending(state); state = readState()) {
    const userId = state.currentTurnUserId ?? '';
    const seat = seats.find(({ player }) => player.id === userId);
    const action = hokm.botMove(state, userId, 'hard', server.context.random);
    if (!seat || !action) throw new Error('Nobody is on turn.');
    // Copied before the move is sent, because the seat's own version goes up when the news
    // arrives.
    const { version } = seat;
    // Taken once, before the first card is played, as hands shrink from then on.
    if (state.phase === 'playing' && dealt.size === 0) {
      for (const [id, hand] of Object.entries(state.hands)) dealt.set(id, hand.map(cardKey));
    }
    // Asking at some versions only keeps the test short while still covering different stages of
    // the match.
    if (version % 9 === 0) for (const { player } of people) await askEverything(player, first);
    send(seat, action.type, action.payload);
    await until('all have seen the move', () => seats.every((other) => other.version > version));
  }
  // Asked again after the end, when results and the finished match could give cards away.
  for (const { player } of people) await askEverything(player, first);
  await until('the match is over', () => seats.every(({ finished }) => finished.length === 1));

  for (const { player, told } of players) {
    expect(told.elsewhere).toEqual(new Set());
    // Each player must have been told exactly the hand dealt. This also proves that the recording
    // works, since the check above would pass if nothing were recorded.
    expect([...told.hand].sort()).toEqual([...(dealt.get(player.id) ?? [])].sort());
  }
  const played = (first.state as HokmState | null)?.tricksWonByTeam;
  // Seven tricks for one team show that the match was played to its end.
  expect(Math.max(played?.red ?? 0, played?.blue ?? 0)).toBe(7);
  expect(stranger.told).toEqual({ hand: new Set(), table: new Set(), elsewhere: new Set() });
  for (const { socket } of [...seats, watching]) socket.close();
});
