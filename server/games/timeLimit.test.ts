/*
 * Checks who wins when the time limit ends a match early. `endingAfter` plays a few moves through
 * a game module, calls `onTimeLimit` directly and returns what `ending` makes of the result. The
 * moves must be legal, as they pass through the module's own `apply`. In a draw both players are
 * expected among the winners and nobody among the losers.
 */
import { expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import type { GameState } from '#rules/records/match.ts';
import { billiards } from './billiards/billiards.ts';
import { chess } from './chess/chess.ts';
import { football } from './football/football.ts';
import type { GameAction, GameModule } from './module.ts';
import { plainSeat } from './plainSeat.ts';
import { quoridor } from './quoridor/quoridor.ts';
import { ticTacToe } from './tic-tac-toe/ticTacToe.ts';

/**
 * The time stands still at 0 in all the tests, so no turn can run out along the way.
 */
const moment = { now: 0, random: createRandom(1) };

/** Plays these moves in turn, with pauses in between, then reaches the time limit and returns the ending. */
function endingAfter<State extends GameState>(module: GameModule<State>, actions: GameAction[]) {
  const players = [plainSeat('sara', 0), plainSeat('reza', 1)];
  // Sara has the white pieces in chess.
  const setup = { players, ownerId: 'sara', settings: { rounds: 2 }, random: () => 0 };
  let state = module.begin(module.create(setup), 0);
  for (const [index, action] of actions.entries()) {
    // Sara makes the moves at even positions and Reza those at odd ones, so each list must
    // alternate between them, starting with Sara.
    state = module.apply(state, players[index % 2]?.id ?? '', action, moment);
  }
  const ended = module.onTimeLimit(state, moment);
  expect(ended).toMatchObject({ status: 'finished', endedBy: 'time_limit' });
  return module.ending(ended);
}

const chessMove = (text: string): GameAction => {
  // Rows count from the top: "e2" becomes row 8 - 2 = 6 and column 101 - 97 = 4.
  const square = (name: string) => ({ row: 8 - Number(name[1]), col: name.charCodeAt(0) - 97 });
  return { type: 'chess:move', payload: { from: square(text.slice(0, 2)), to: square(text.slice(2)) } };
};
const wall = (orientation: string, row: number, col: number): GameAction => ({
  type: 'quoridor:place_wall',
  payload: { orientation, row, col },
});
const step = (row: number, col: number): GameAction => ({
  type: 'quoridor:move',
  payload: { to: { row, col } },
});
const mark = (row: number, col: number): GameAction => ({ type: 'tic_tac_toe:place', payload: { row, col } });

const draw = { winners: ['sara', 'reza'], losers: [] };
const wonBySara = { winners: ['sara'], losers: ['reza'] };
const wonByReza = { winners: ['reza'], losers: ['sara'] };

test('out of time, chess is decided by the pieces that are left', () => {
  const opening = ['e2e4', 'd7d5'];
  // White's bishop takes a knight on c6 and is then taken by a pawn, so each side is one piece
  // down.
  const trade = ['e2e4', 'b8c6', 'f1b5', 'a7a6', 'b5c6', 'b7c6'];
  const ending = (moves: string[]) => endingAfter(chess, moves.map(chessMove));
  expect(ending(opening)).toEqual(draw);
  // Sara's pawn takes on d5 and puts her one ahead. In the next line she makes a quiet move
  // instead, and Reza's pawn takes hers.
  expect(ending([...opening, 'e4d5'])).toEqual(wonBySara);
  expect(ending([...opening, 'a2a3', 'd5e4'])).toEqual(wonByReza);
  // A bishop for a knight is an even trade.
  expect(ending(trade)).toEqual(draw);
});

test('out of time, quoridor is decided by the shorter way', () => {
  expect(endingAfter(quoridor, [])).toEqual(draw);
  // One step forward shortens Sara's way while Reza's is unchanged; his answer in the next line
  // evens it out.
  expect(endingAfter(quoridor, [step(7, 4)])).toEqual(wonBySara);
  expect(endingAfter(quoridor, [step(7, 4), step(1, 4)])).toEqual(draw);
  // Sara is a row ahead, but walls make her path longer.
  const detour = [
    [step(7, 4), step(0, 5)],
    [wall('vertical', 0, 0), step(0, 6)],
    [wall('vertical', 2, 0), wall('horizontal', 5, 4)],
    [wall('vertical', 4, 0), wall('horizontal', 5, 2)],
  ];
  // Reza's two steps sideways along row 0 bring him no closer. His two horizontal walls in row 5
  // make the difference, so it is the way still to go that counts, not the rows already covered.
  expect(endingAfter(quoridor, detour.flat())).toEqual(wonByReza);
});

test('out of time, tic-tac-toe is decided by the rounds that are over', () => {
  // After four marks both players have two in a row, but no round is over, so it is a draw.
  const round = [mark(0, 0), mark(1, 0), mark(0, 1), mark(1, 1)];
  expect(endingAfter(ticTacToe, round)).toEqual(draw);
  // The fifth mark fills Sara's top row and gives her one round to none.
  expect(endingAfter(ticTacToe, [...round, mark(0, 2)])).toEqual(wonBySara);
});

test('out of time, football is decided by goals and billiards by pocketed balls', () => {
  expect([endingAfter(football, []), endingAfter(billiards, [])]).toEqual([draw, draw]);
  const players = [plainSeat('sara', 0), plainSeat('reza', 1)];
  const setup = { players, ownerId: 'sara', settings: {}, random: moment.random };
  // The score is written into a fresh state, which avoids playing the match out. Reza, in the
  // second seat, has the away goals.
  const match = { ...football.create(setup), goals: { home: 1, away: 2 } };
  expect(football.ending(football.onTimeLimit(match, moment))).toEqual(wonByReza);
  // Here the score is kept by player id, and 3 to 2 makes Sara the winner.
  const frame = { ...billiards.create(setup), score: { sara: 3, reza: 2 } };
  expect(billiards.ending(billiards.onTimeLimit(frame, moment))).toEqual(wonBySara);
});
