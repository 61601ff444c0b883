/*
 * Sends illegal actions to a running test server over real sockets and checks the reason given for
 * each refusal. For each game in `attempts` two players open a room and start a match, and the
 * player to move tries the listed actions one after another. Then a move that is legal in itself
 * is sent with a wrong sender, version, match or room. At the end the state must be the one from
 * before, and the legal move must still work.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { isTurnOf, openRoom, type Seat, send, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestServer } from '../testPlayer.ts';

/**
 * The payload is `unknown` because many attempts have a wrong shape on purpose.
 */
type Attempt = [type: string, payload: unknown, reason: string];

const square = (row: number, col: number) => ({ row, col });
const chessMove = (from: object, to: object, promotion?: unknown) => ({ from, to, promotion });
/**
 * Row and column take anything, so that a text such as '0' can be sent as well.
 */
const wall = (row: unknown, col: unknown, orientation = 'horizontal') => ({ orientation, row, col });

/** Illegal actions of the player to move, on the initial board. */
const attempts: Record<string, Attempt[]> = {
  tic_tac_toe: [
    ['tic_tac_toe:place', square(3, 0), 'Move is outside the board'],
    ['tic_tac_toe:place', square(0, -1), 'Move is outside the board'],
    ['tic_tac_toe:place', square(0.5, 1), 'Invalid game action'],
    ['tic_tac_toe:place', { row: '0', col: 0 }, 'Invalid game action'],
    ['tic_tac_toe:place', undefined, 'Invalid game action'],
    ['tic_tac_toe:place', [0, 0], 'Invalid game action'],
    ['chess:move', chessMove(square(6, 4), square(4, 4)), 'Invalid game action'],
  ],
  chess: [
    ['chess:move', chessMove(square(6, 4), square(3, 4)), 'Illegal move'],
    ['chess:move', chessMove(square(7, 0), square(5, 0)), 'Illegal move'],
    ['chess:move', chessMove(square(6, 4), square(6, 4)), 'Illegal move'],
    ['chess:move', chessMove(square(7, 4), square(7, 6)), 'Illegal move'],
    ['chess:move', chessMove(square(1, 4), square(3, 4)), 'You must move your own piece'],
    ['chess:move', chessMove(square(4, 4), square(3, 4)), 'You must move your own piece'],
    ['chess:move', chessMove(square(99, 4), square(3, 4)), 'You must move your own piece'],
    ['chess:move', chessMove(square(6, 4), square(4, 4), 'king'), 'Invalid game action'],
    ['chess:move', chessMove(square(6, 4), { row: null, col: 4 }), 'Invalid game action'],
    ['chess:move', { from: square(6, 4) }, 'Move payload is required'],
    ['chess:move', undefined, 'Move payload is required'],
    ['chess:resign', {}, 'Invalid game action'],
  ],
  quoridor: [
    ['quoridor:move', { to: square(6, 4) }, 'Illegal move'],
    ['quoridor:move', { to: square(8, 4) }, 'Illegal move'],
    ['quoridor:move', { to: square(9, 4) }, 'Illegal move'],
    ['quoridor:move', square(7, 4), 'Invalid game action'],
    ['quoridor:place_wall', wall(8, 0), 'Invalid wall placement'],
    ['quoridor:place_wall', wall(0, -1), 'Invalid wall placement'],
    ['quoridor:place_wall', wall(0, 0, 'diagonal'), 'Invalid game action'],
    ['quoridor:place_wall', wall('0', 0), 'Invalid game action'],
    ['quoridor:fly', { to: square(0, 4) }, 'Invalid game action'],
  ],
  ludo: [
    ['ludo:move', { tokenIndex: 0 }, 'Roll the dice first'],
    ['ludo:move', { tokenIndex: '0' }, 'Invalid game action'],
    ['ludo:move', { tokenIndex: 0.5 }, 'Invalid game action'],
    ['ludo:move', undefined, 'Invalid game action'],
    ['ludo:throw', {}, 'Invalid game action'],
  ],
};

/**
 * Each is allowed as the very first action, so a refusal can only come from what surrounds it. In
 * ludo that is the roll, because moving a token needs one first.
 */
const legalMoves: Record<string, [type: string, payload: object]> = {
  tic_tac_toe: ['tic_tac_toe:place', square(1, 1)],
  chess: ['chess:move', chessMove(square(6, 4), square(4, 4))],
  quoridor: ['quoridor:move', { to: square(7, 4) }],
  ludo: ['ludo:roll', {}],
};

/**
 * One server for all games, which is why the players of different games need different numbers.
 */
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Sends one action and returns the reason for its refusal. `given` replaces fields of the message
 * around the action, such as its version or match.
 */
async function refusalOf(seat: Seat, type: string, payload: unknown, given?: object) {
  // Must be read before sending: the wait below ends when the list has grown beyond this length.
  const before = seat.rejected.length;
  const actionId = send(seat, type, payload, given);
  await until(`${type} is refused`, () => seat.rejected.length > before);
  const { rejected } = seat;
  // Makes sure that the refusal answers this action and not an earlier one.
  expect(rejected.at(-1)?.actionId).toBe(actionId);
  return rejected.at(-1)?.reason;
}

describe.each(Object.keys(attempts))('%s', (slug) => {
  test('refuses what is against the rules or no move at all, and changes nothing', async () => {
    // Becomes part of the numbers below, so that no two games sign in the same players.
    const index = Object.keys(attempts).indexOf(slug);
    const players = [
      await signIn(server, `+98917222${index}001`),
      await signIn(server, `+98917222${index}002`),
      await signIn(server, `+98917222${index}003`),
    ] as const;
    const subscriptionUntil = new Date(Date.now() + 60_000).toISOString();
    for (const player of players) server.give(player, { subscriptionUntil });
    const seats = await openRoom(players.slice(0, 2), slug);
    await start(seats);
    // The test does not assume who begins; it asks the seats.
    const first = seats.find((seat) => isTurnOf(seat, seat.player.id));
    const second = seats.find((seat) => seat !== first);
    if (!first || !second) throw new Error('Two players are needed.');
    // Kept from before the attempts, to compare with the state that the server sends at the end.
    const { matchId, state, version } = first;
    const legal = legalMoves[slug] ?? ['', {}];

    for (const [type, payload, reason] of attempts[slug] ?? []) {
      // The payload stands on both sides only so that a failure shows which attempt it was.
      expect([payload, await refusalOf(first, type, payload)]).toEqual([payload, reason]);
    }
    expect(await refusalOf(second, ...legal)).toBe('Not your turn');
    // All else about this move is right, so only the outdated version can be the cause; the
    // following lines change one field each in the same way.
    expect(await refusalOf(first, ...legal, { baseVersion: version - 1 })).toBe('Stale baseVersion');
    expect(await refusalOf(first, ...legal, { baseVersion: 'now' })).toBe('Invalid game action');
    expect(await refusalOf(first, ...legal, { matchId: 'x' })).toBe('Active match not found');
    expect(await refusalOf(first, ...legal, { roomId: 'x' })).toBe('Match does not belong to this room');
    // Has the right room, match and version and differs only in the socket, which belongs to the
    // third player. The copy is shallow, so its `rejected` is the same list as that of `first`.
    const stranger = { ...first, socket: players[2].connect() };
    // The new socket needs a listener of its own, or `refusalOf` would wait in vain.
    stranger.socket.on('game:rejected', (message) => stranger.rejected.push(message));
    expect(await refusalOf(stranger, ...legal)).toBe('You are not a player in this match');

    first.socket.emit('game:sync-request', { roomId: first.roomId, matchId });
    // Emptied so that the wait below can only end with a fresh state. The answer cannot come in
    // between, as no other code runs between these two lines.
    first.state = null;
    await until('the state is there again', () => first.state !== null);
    expect(first).toMatchObject({ state, version });
    send(first, ...legal);
    // Exactly one version further, as seen by the other player: none of the refused actions was
    // counted.
    await until('a legal move is played', () => second.version === version + 1);
    for (const { socket } of [...seats, stranger]) socket.close();
  });
});
