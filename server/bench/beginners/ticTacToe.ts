/*
 * Tries a mark in each empty cell and asks the rules whether that makes a line, with its own mark
 * first and the opponent's second, before it falls back on a random cell.
 */
import {
  getEmptyCells,
  getTicTacToeMark,
  getWinnerLine,
  placeTicTacToeMark,
  type TicTacToeState,
} from '#rules/tic-tac-toe/ticTacToe.ts';
import type { SelfPlayer } from '../../games/selfPlay.ts';

/** Completes a line, else blocks one, else takes any cell. */
export const ticTacToeBeginner: SelfPlayer<TicTacToeState> = {
  decide(state, userId, random) {
    const { board } = state;
    const own = getTicTacToeMark(state, userId) ?? 'X';
    const cells = getEmptyCells(board);
    const lineOf = (mark: 'X' | 'O') =>
      cells.find((cell) => getWinnerLine(placeTicTacToeMark(board, cell, mark)));
    // With no empty cell left the index is 0 and the payload undefined.
    const payload =
      lineOf(own) ?? lineOf(own === 'X' ? 'O' : 'X') ?? cells[Math.floor(random() * cells.length)];
    return { type: 'tic_tac_toe:place', payload };
  },
  pauseMs: () => 2000,
};
