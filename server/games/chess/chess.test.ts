/*
 * Tests how a chess match starts and how it goes on when a turn runs out. The first test calls the
 * game module directly with a fixed lot. The second puts a prepared position into the store of a
 * running test server, lets the match proceed and reads the new board back from the store.
 */
import { expect, test } from 'vitest';
import { listChessMoves } from '#rules/chess/match.ts';
import { proceedNow } from '../../matches/match.ts';
import { openRoom, start, until } from '../../rooms/testTable.ts';
import { signIn, startTestServer } from '../../testPlayer.ts';
import { plainSeat } from '../plainSeat.ts';
import { chess, type State } from './chess.ts';

test.each([
  ['owner', 0.2],
  ['guest', 0.7],
])('the lot gives white, and the first move, to the %s', (first, lot) => {
  // A lot of 0.2 is below 0.5 and keeps the order of the seats, so the owner is white; 0.7
  // reverses it.
  const players = [plainSeat('owner', 0), plainSeat('guest', 1)];
  const state = chess.begin(chess.create({ players, ownerId: 'owner', settings: {}, random: () => lot }), 0);
  expect(state.currentTurnUserId).toBe(first);
  expect(state.players.find(({ id }) => id === first)?.color).toBe('white');
});

/**
 * Row 0 is the eighth rank: 'e2' becomes row 6, column 4.
 */
const square = (name: string) => ({ row: 8 - Number(name[1]), col: name.charCodeAt(0) - 97 });

/** A knight attacks the black queen, and it is black's turn. */
const attackOnQueen = ['e2e4', 'd7d5', 'e4d5', 'd8d5', 'b1c3'];

test('a turn that runs out saves the queen', async () => {
  const server = await startTestServer();
  const people = [await signIn(server, '+989171150001'), await signIn(server, '+989171150002')];
  const seats = await openRoom(people, 'chess');
  await start(seats);
  const { matches } = server.context.store;
  const match = matches.get(seats[0]?.matchId ?? '');
  if (!match) throw new Error('No match is running.');
  let state = match.state as State;
  for (const text of attackOnQueen) {
    const payload = { from: square(text.slice(0, 2)), to: square(text.slice(2)) };
    // Stamped with time 0, the last move leaves black with a turn that started long ago.
    const moment = { now: 0, random: () => 0 };
    state = chess.apply(state, state.currentTurnUserId ?? '', { type: 'chess:move', payload }, moment);
  }
  matches.put({ ...match, state });
  proceedNow(server.context, match.id);
  await until('black has moved', () => (seats[0]?.version ?? 0) > match.version);

  const { board } = (matches.get(match.id) ?? match).state as State;
  const queen = board.flat().findIndex((piece) => piece?.color === 'black' && piece.type === 'queen');
  const targets = listChessMoves({ board }, 'white').map(({ to }) => 8 * to.row + to.col);
  // A queen that is gone has index -1, which is never among the targets, so the next check alone
  // would pass without her.
  expect(queen).toBeGreaterThanOrEqual(0);
  expect(targets).not.toContain(queen);
  for (const { socket } of seats) socket.close();
  await server.close();
});
