/*
 * Picks a cell for the bot by playing out the game from the given board to its end. `worthOf`
 * rates a position by rating the positions after it, and remembers the results for later calls.
 */
import type { BoardCell } from '#rules/boardCell.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import {
  getEmptyCells,
  getTicTacToeMark,
  getWinnerLine,
  placeTicTacToeMark,
  type TicTacToeBoard,
  type TicTacToeMark,
  type TicTacToeState,
} from '#rules/tic-tac-toe/ticTacToe.ts';

/** Probability of a random move. */
const carelessness: Record<BotDifficulty, number> = { easy: 0.3, medium: 0.12, hard: 0 };

const otherMark = (mark: TicTacToeMark): TicTacToeMark => (mark === 'X' ? 'O' : 'X');

/**
 * Shared by all matches and kept as long as the process runs. A value depends only on the board
 * and the side to move, so it never goes stale.
 */
const values = new Map<string, number>();

/** Score for the side to move: above 0 a win, 0 a draw, below 0 a loss; a quick result weighs more. */
function worthOf(board: TicTacToeBoard, toMove: TicTacToeMark): number {
  // An X in the first of nine cells with O to move gives "X........O".
  const key = `${board
    .flat()
    .map((mark) => mark ?? '.')
    .join('')}${toMove}`;
  // Compared with undefined because 0, a draw, is a valid result.
  const known = values.get(key);
  if (known !== undefined) return known;
  const cells = getEmptyCells(board);
  let value = 0;
  // The line was completed by the move before, so the side to move has lost.
  if (getWinnerLine(board)) value = -1;
  else if (cells.length > 0) {
    const replies = cells.map((cell) => worthOf(placeTicTacToeMark(board, cell, toMove), otherMark(toMove)));
    // What is worst for the opponent is best for this side, hence the minus. The factor 0.9
    // shrinks distant results: a win in one move is worth 0.9, a loss in two -0.81, a win in three
    // 0.729.
    value = -0.9 * Math.min(...replies);
  }
  values.set(key, value);
  return value;
}

/** With `carelessness` 0 it never loses. */
export function chooseTicTacToeCell(
  state: TicTacToeState,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): BoardCell | undefined {
  const { board } = state;
  const mark = getTicTacToeMark(state, userId) ?? 'X';
  const cells = getEmptyCells(board);
  const pick = (from: BoardCell[]) => from[Math.floor(random() * from.length)];
  if (random() < carelessness[difficulty]) return pick(cells);
  // The value is seen from the opponent's side, so the lowest one is the best move.
  const rated = cells.map((cell) => ({
    cell,
    loss: worthOf(placeTicTacToeMark(board, cell, mark), otherMark(mark)),
  }));
  const least = Math.min(...rated.map(({ loss }) => loss));
  return pick(rated.filter(({ loss }) => loss === least).map(({ cell }) => cell));
}
