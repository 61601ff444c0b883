/*
 * Runs the tic-tac-toe rules on boards written as text, with rows split by slashes and dots for
 * empty cells. The first table checks which line wins, the next test that a move yields a new
 * board, and the last table changes one playable state a field at a time to see which condition
 * blocks a move.
 */
import { describe, expect, test } from 'vitest';
import {
  canPlayCell,
  getWinnerLine,
  placeTicTacToeMark,
  type TicTacToeBoard,
  type TicTacToeState,
} from './ticTacToe.ts';

/**
 * Characters other than X and O become null, so a dot is an empty cell.
 */
const readBoard = (text: string): TicTacToeBoard =>
  text.split('/').map((row) => [...row].map((mark) => (mark === 'X' || mark === 'O' ? mark : null)));

test.each([
  ['.../.../...', null],
  ['XOX/XOO/OXX', null],
  ['XXX/XOO/XOO', '00 01 02'],
  ['OX./OX./.X.', '01 11 21'],
  ['XO./OX./..X', '00 11 22'],
  ['X.O/XO./O..', '02 11 20'],
])('winning line of %s', (text, expected) => {
  const line = getWinnerLine(readBoard(text));
  // Cells are joined as row and column digits, so "02 11 20" also fixes their order within the
  // line.
  expect(line?.map(({ row, col }) => `${row}${col}`).join(' ') ?? null).toBe(expected);
});

test('placing a mark leaves the given board alone', () => {
  const board = readBoard('X../.../...');
  expect(placeTicTacToeMark(board, { row: 2, col: 1 }, 'O')).toEqual(readBoard('X../.../.O.'));
  expect(board).toEqual(readBoard('X../.../...'));
});

describe('a cell can be played', () => {
  // Ann may play here; each case spreads its change over this state.
  const state: TicTacToeState = {
    game: 'tic_tac_toe',
    status: 'playing',
    players: [],
    board: readBoard('X../.../...'),
    currentTurnUserId: 'ann',
    turnStartedAt: null,
    turnDurationSeconds: 8,
    matchWinnerUserId: null,
    lastMove: null,
    currentRound: 1,
    rounds: 3,
    roundTransitionAt: null,
    matchTransitionAt: null,
    lastRoundResult: null,
  };
  // Only its presence matters, since the rule never compares it with a clock.
  const at = '2026-01-01T00:00:00Z';
  test.each([
    ['empty, own turn', {}, 'ann', 1, 1, true],
    ['filled', {}, 'ann', 0, 0, false],
    ['outside', {}, 'ann', 3, 0, false],
    ['not on turn', {}, 'bob', 1, 1, false],
    ['no viewer', {}, null, 1, 1, false],
    ['no viewer and nobody on turn', { currentTurnUserId: null }, null, 1, 1, false],
    ['between rounds', { roundTransitionAt: at }, 'ann', 1, 1, false],
    ['closing', { matchTransitionAt: at }, 'ann', 1, 1, false],
    ['finished', { status: 'finished' }, 'ann', 1, 1, false],
  ])('%s', (_name, change, userId, row, col, expected) => {
    expect(canPlayCell({ ...state, ...change }, userId, row, col)).toBe(expected);
  });
});
