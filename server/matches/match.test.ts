/*
 * Plays short tic-tac-toe matches over real sockets and disturbs them with reloads, repeated or
 * outdated moves, dead connections and leaves at awkward moments. Each test seats the same two
 * players afresh and compares what both sides see, which actions are confirmed or refused, and how
 * their points change. A small proxy stands between a player and the server when a connection has
 * to fall silent without closing. After each test the seats leave their room and close, so that
 * the next one can seat the players again.
 */
import { connect as connectTo, createServer, type Socket as Line } from 'node:net';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { UserRecord } from '#rules/records/user.ts';
import {
  letTimePass,
  move,
  openAllGames,
  openRoom,
  reload,
  type Seat,
  send,
  start,
  until,
} from '../rooms/testTable.ts';
import { createPlayer, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let players: TestPlayer[];
let seats: Seat[];

beforeAll(async () => {
  server = await startTestServer();
  openAllGames(server);
  players = [await signIn(server, '+989171110001', 'سارا'), await signIn(server, '+989171110002', 'رضا')];
});
afterEach(async () => {
  for (const { roomId, socket } of seats) {
    // Leaving comes before closing, since the request needs the open socket and a mere
    // disconnection would not give up the seat at once.
    await socket.emitWithAck('room:leave', { roomId });
    socket.close();
  }
});
afterAll(() => server.close());

const place = (row: number, col: number) => ['tic_tac_toe:place', { row, col }] as const;

async function startRound() {
  // With a single round, the first complete row decides the match.
  seats = await openRoom(players, 'tic_tac_toe', { rounds: 1 });
  await start(seats);
  const [sara, reza] = seats;
  if (!sara || !reza) throw new Error('Two players are needed.');
  return { sara, reza };
}

type Table = Awaited<ReturnType<typeof startRound>>;

/** A TCP proxy whose connections can go dead without being closed, as a phone's do in a tunnel. */
async function openTunnel(port: number) {
  const lines = new Set<Line>();
  let isDead = false;
  const tunnel = createServer((phone) => {
    // Once dead, the proxy also turns away new connections, so a client that tries again through
    // it stays cut off.
    if (isDead) return phone.destroy();
    const line = connectTo(port, '127.0.0.1');
    // Both ends are kept for the cleanup. The empty handler is needed because Node throws when a
    // socket emits an error that nobody listens for.
    for (const end of [phone, line]) lines.add(end.on('error', () => {}));
    // Data is dropped while both ends stay open, so neither side is told that the other is gone.
    phone.on('data', (data) => isDead || line.write(data));
    line.on('data', (data) => isDead || phone.write(data));
  });
  // Port 0 lets the system pick a free one, which is read back below for the address.
  await new Promise<void>((resolve) => tunnel.listen(0, '127.0.0.1', resolve));
  const address = tunnel.address();
  return {
    url: `http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}`,
    die() {
      isDead = true;
    },
    close() {
      // Closing the listener alone would leave the existing connections open, so they are
      // destroyed first.
      for (const line of lines) line.destroy();
      tunnel.close();
    },
  };
}

/** Each happens after X at 0:0 and O at 1:1, with X to move. */
const mishaps: [name: string, happen: (table: Table) => Promise<void>][] = [
  [
    'a reload',
    async ({ reza, sara }) => {
      reload(sara);
      reload(reza);
    },
  ],
  [
    'two fast taps on different cells: the first counts',
    async ({ sara }) => {
      const first = send(sara, ...place(0, 1));
      // Sent before the first is answered, so both rest on the same version. The first raises it,
      // and the second is then outdated.
      const second = send(sara, ...place(2, 2));
      await until('the second is refused', () => sara.rejected.length > 0);
      expect(sara.rejected).toEqual([
        { roomId: sara.roomId, matchId: sara.matchId, actionId: second, reason: 'Stale baseVersion' },
      ]);
      expect(sara.confirmed.get(first)).toBe(1);
    },
  ],
  [
    'a move sent twice: it counts once and is not refused',
    async ({ sara }) => {
      const actionId = send(sara, ...place(0, 1));
      send(sara, ...place(0, 1), { actionId });
      await until('it is played', () => sara.confirmed.has(actionId));
      // One copy follows at once and another after the confirmation. The match remembers the id
      // and drops a repeat before it looks at the version, so neither is refused.
      send(sara, ...place(0, 1), { actionId });
      // Nothing is sent for an ignored move, so there is no event to wait for, only a short while
      // in which a wrong answer could come.
      await new Promise((resolve) => setTimeout(resolve, 50));
      expect(sara.confirmed.get(actionId)).toBe(1);
      expect(sara.rejected).toEqual([]);
    },
  ],
  [
    'a move that was made on an older board',
    async ({ reza, sara }) => {
      await move([sara, reza], sara, ...place(0, 1));
      // It is O's turn and the cell is free, so the outdated version is the only reason to refuse
      // the move.
      send(reza, ...place(0, 2), { baseVersion: reza.version - 1 });
      await until('it is refused', () => reza.rejected.length > 0);
      expect(reza.rejected[0]?.reason).toBe('Stale baseVersion');
    },
  ],
  [
    'a dead line that nobody noticed, with a move on it',
    async ({ reza, sara }) => {
      const tunnel = await openTunnel(server.port);
      const token = { token: sara.player.token, user: { id: sara.player.id } };
      // Same account and device, but connected through the proxy, so that only her line can be
      // cut.
      reload(sara, createPlayer(tunnel, token, sara.player.device));
      await until('she is back', () => sara.state !== null);
      tunnel.die();
      const lost = send(sara, ...place(0, 1));
      // Long enough for the move to have reached him if the proxy had let it through.
      await new Promise((resolve) => setTimeout(resolve, 300));
      expect(reza.confirmed.has(lost)).toBe(false);
      const player = players[0];
      reload(sara, player);
      tunnel.close();
      await until('she sees the board again', () => sara.state !== null);
      // The same cell is played once more, which succeeds only if the lost move never took effect.
      await move([sara, reza], sara, ...place(0, 1));
    },
  ],
];

test.each(mishaps)('after %s both see the same match and play it to its end', async (_name, happen) => {
  const table = await startRound();
  const { reza, sara } = table;
  await move(seats, sara, ...place(0, 0));
  await move(seats, reza, ...place(1, 1));
  await happen(table);
  await until('both see the same', () => sara.version === reza.version && sara.version > 0);
  expect(sara.state).toEqual(reza.state);

  // Splitting yields one piece more than there are marks. With one X the mishap played nothing and
  // 0:1 is still to come; with two it has already been filled, and playing it again would be
  // refused.
  const marks = JSON.stringify(sara.state).split('"X"').length - 1;
  if (marks === 1) await move(seats, sara, ...place(0, 1));
  await move(seats, reza, ...place(1, 0));
  await move(seats, sara, ...place(0, 2));
  await until('the result is there', () => seats.every(({ finished }) => finished.length > 0));
  for (const { finished } of seats) {
    expect(finished).toHaveLength(1);
    expect(finished[0]?.result).toEqual({
      winners: [sara.player.id],
      losers: [reza.player.id],
      score: { [sara.player.id]: 10, [reza.player.id]: 5 },
      vipScoreUserIds: [],
    });
  }
  await until('the room is open again', () => seats.every(({ room }) => room?.status === 'waiting'));
});

/**
 * Asks the server as the player's own client would, so the points are those that have been
 * credited by then.
 */
const pointsOf = async (player: TestPlayer) => (await player.call<UserRecord>('GET', '/auth/me')).body.xp;

/** Sara is on turn and wins with the last cell of the first row. */
async function reachMatchPoint() {
  const table = await startRound();
  const { reza, sara } = table;
  for (const [seat, row, col] of [
    [sara, 0, 0],
    [reza, 1, 1],
    [sara, 0, 1],
    [reza, 1, 0],
  ] as const) {
    await move(seats, seat, ...place(row, col));
  }
  // A leave soon after the start would call the match off; past that phase it counts as a defeat.
  letTimePass(server, sara.matchId);
  return table;
}

test.each([
  ['after', true],
  ['before', false],
])('a leave right %s the winning move', async (_when, isAfter) => {
  const { reza, sara } = await reachMatchPoint();
  // Points carry over from earlier tests, so only the difference can be checked.
  const before = [await pointsOf(sara.player), await pointsOf(reza.player)];
  const leave = () => reza.socket.emitWithAck('game:leave', { roomId: reza.roomId, matchId: reza.matchId });
  let left: Promise<unknown>;
  if (isAfter) {
    await move(seats, sara, ...place(0, 2));
    left = leave();
  } else {
    // The leave is sent first and its answer awaited only after the winning move is on its way, so
    // the two cross.
    left = leave();
    send(sara, ...place(0, 2));
  }
  expect(await left).toEqual({ ok: true });
  await until('sara has won', () => sara.finished.length === 1);
  expect(sara.finished[0]?.result.winners).toEqual([sara.player.id]);
  expect(sara.finished[0]?.result.losers).toEqual([reza.player.id]);
  // Who left before the end is not sent the result; who left after the winning move is.
  expect(reza.finished).toHaveLength(isAfter ? 1 : 0);
  const gained = [await pointsOf(sara.player), await pointsOf(reza.player)];
  const forReza = isAfter ? 5 : -10;
  // Points do not fall below zero: with 4 points, a loss of 10 ends at 0 and not at -6.
  expect(gained).toEqual([(before[0] ?? 0) + 10, Math.max(0, (before[1] ?? 0) + forReza)]);
});

test('who leaves while the board still shows his victory has won', async () => {
  const { reza, sara } = await reachMatchPoint();
  await move(seats, sara, ...place(0, 2));
  // Read after the winning move and still without its 10 points, because these are credited when
  // the match is closed and not while its final board is shown.
  const before = await pointsOf(sara.player);
  await sara.socket.emitWithAck('game:leave', { roomId: sara.roomId, matchId: sara.matchId });
  await until('the result is there', () => reza.finished.length === 1);
  expect(reza.finished[0]?.result).toMatchObject({ winners: [sara.player.id], losers: [reza.player.id] });
  expect(await pointsOf(sara.player)).toBe(before + 10);
});

test('the move that ended the match is not refused when it comes again; a late one is', async () => {
  const { reza, sara } = await reachMatchPoint();
  const actionId = send(sara, ...place(0, 2));
  await until('the result is there', () => reza.finished.length === 1);
  // The room's latest result keeps the ids of the match's actions, so this repeat is recognised
  // although the match is gone. The new id after it is not and counts as outdated.
  send(sara, ...place(0, 2), { actionId });
  const late = send(sara, ...place(2, 2));
  await until('the late one is refused', () => sara.rejected.length > 0);
  expect(sara.rejected).toMatchObject([{ actionId: late, reason: 'Stale baseVersion' }]);
});

test('a request to leave that arrives too late changes nothing', async () => {
  const { reza, sara } = await startRound();
  const { matchId, roomId, socket } = reza;
  // The request expired a millisecond ago. It is answered with a refusal, and the match stays in
  // the store.
  const late = { roomId, matchId, validUntil: Date.now() - 1 };
  expect(await socket.emitWithAck('game:leave', late)).toEqual({ ok: false });
  expect(server.context.store.matches.get(matchId)).toBeDefined();
  expect(sara.finished).toEqual([]);
});

test('a result that was sent into a dead line is told when the player comes back, and only once', async () => {
  const { reza, sara } = await startRound();
  const tunnel = await openTunnel(server.port);
  const { device, id, token } = reza.player;
  // His direct connection, kept for the return after the proxy has gone dead.
  const [, player] = players;
  reload(reza, createPlayer(tunnel, { token, user: { id } }, device));
  await until('he is back', () => reza.state !== null);
  tunnel.die();
  await sara.socket.emitWithAck('game:leave', { roomId: sara.roomId, matchId: sara.matchId });
  expect(reza.finished).toEqual([]);

  reload(reza, player);
  await until('he hears of it', () => reza.finished.length === 1);
  // The result has to come before the last room state, so that he learns how the match ended
  // before he sees the room open again.
  expect(reza.heard.lastIndexOf('game:finished')).toBeLessThan(reza.heard.lastIndexOf('room:state'));
  // A further reload finds the result already delivered, so the count stays at one.
  reload(reza, player);
  await until('he is back in the room', () => reza.room?.status === 'waiting');
  expect(reza.finished).toHaveLength(1);

  // Another page of his, which still shows the match, has not heard the result that the first one took.
  reza.socket.emit('room:join', { roomId: reza.roomId, matchId: reza.matchId });
  await until('that page hears of it, too', () => reza.finished.length === 2);
  tunnel.close();
});
