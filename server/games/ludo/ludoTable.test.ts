/*
 * Runs ludo matches on a real test server up to the time limit and checks who wins, how the losers
 * are ordered, which points are paid and how long the result is held back. Each row signs in its
 * own players, seats and starts them, then replaces the stored state with chosen token positions
 * and an end time of now. The rows run concurrently on one shared server, so each needs phone
 * numbers of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { LudoState } from '#rules/ludo/ludo.ts';
import { advance, announceState } from '../../matches/match.ts';
import { openRoom, start, until } from '../../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../../testPlayer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/** Tokens by seat; then time is up. */
async function endByTime(phone: string, tokens: number[][]) {
  const players: TestPlayer[] = [];
  for (const index of tokens.keys()) {
    const player = await signIn(server, `${phone}${index}`);
    server.give(player, { subscriptionUntil: new Date(Date.now() + 60_000).toISOString() });
    players.push(player);
  }
  const seats = await openRoom(players, 'ludo');
  await start(seats);
  const { context } = server;
  const match = context.store.matches.get(seats[0]?.matchId ?? '');
  if (!match) throw new Error('No match is running.');
  const state = match.state as LudoState;
  // A token without a given progress goes to -1, which counts as no steps: `[[3], []]` leaves seat
  // 0 with 4 steps and seat 1 with none.
  const laid = {
    ...state,
    players: state.players.map((player, seat) => ({
      ...player,
      tokens: player.tokens.map(({ index }) => ({ index, progress: tokens[seat]?.[index] ?? -1 })),
    })),
  };
  const late = { ...advance(context, match, laid), endsAt: Date.now() };
  // Taken before the announcement, so that `shownMs` covers the whole wait for the result.
  const endedAt = Date.now();
  announceState(context, context.store.matches.put(late), { type: 'test.late' });
  await until('the result is there', () => seats.every(({ finished }) => finished.length > 0));
  for (const { socket } of seats) socket.close();
  const result = seats[0]?.finished[0]?.result;
  const seatsOf = (ids: string[] = []) => ids.map((id) => players.findIndex((player) => player.id === id));
  return {
    shownMs: Date.now() - endedAt,
    winners: seatsOf(result?.winners),
    losers: seatsOf(result?.losers),
    // A subscription doubles them.
    points: players.map(({ id }) => (result?.score[id] ?? 0) / 2),
  };
}

test.concurrent.each<[string, tokens: number[][], winners: number[], losers: number[], points: number[]]>([
  ['one is ahead', [[3], [41], [20], []], [1], [2, 0, 3], [15, 30, 15, 10]],
  ['two are level', [[9], [], [9]], [0, 2], [1], [15, 10, 15]],
  ['nobody has moved', [[], [], [], []], [0, 1, 2, 3], [], [10, 10, 10, 10]],
])('out of time while %s: everybody gets what is fair, after a last look', async (...row) => {
  const [, tokens, winners, losers, points] = row;
  // The counts of players and winners keep the rows' numbers apart: 41, 32 and 44, each followed
  // by the seat.
  const end = await endByTime(`+9891733300${tokens.length}${winners.length}`, tokens);
  expect(end).toMatchObject({ winners, losers, points });
  expect(end.shownMs).toBeGreaterThanOrEqual(2900);
});
