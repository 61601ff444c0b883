/*
 * Board rules for tic-tac-toe: building a board, placing a mark, finding a winning line and
 * deciding whether a user may play a cell. Empty cells are null throughout. The functions change
 * none of their arguments, so a move yields a new board that can then be searched for a line or
 * for empty cells.
 */
import type { BoardCell } from '../boardCell.ts';
import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';

export type TicTacToeMark = 'X' | 'O';
/** 3 rows of 3 cells. */
export type TicTacToeBoard = (TicTacToeMark | null)[][];

export interface TicTacToeRoundResult {
  round: number;
  isDraw: boolean;
  winnerUserId: UserId | null;
}

export interface TicTacToeState extends TurnGameState {
  game: 'tic_tac_toe';
  /** The first player has X. */
  players: GamePlayer[];
  board: TicTacToeBoard;
  lastMove: BoardCell | null;
  /** Starts at 1. */
  currentRound: number;
  rounds: number;
  /** ISO time; set during the pause between two rounds. */
  roundTransitionAt: string | null;
  /** ISO time; set while the match is ending. */
  matchTransitionAt: string | null;
  lastRoundResult: TicTacToeRoundResult | null;
}

const rowAndColumnLines = [0, 1, 2].map((row) => [0, 1, 2].map((col) => ({ row, col })));
/**
 * Eight lines: three rows, the same rows with row and col swapped as columns, and two diagonals.
 * Their order decides which line is reported when one mark completes two.
 */
const ticTacToeLines: readonly BoardCell[][] = [
  ...rowAndColumnLines,
  ...rowAndColumnLines.map((line) => line.map(({ row, col }) => ({ row: col, col: row }))),
  [0, 1, 2].map((step) => ({ row: step, col: step })),
  [0, 1, 2].map((step) => ({ row: step, col: 2 - step })),
];

export function createTicTacToeBoard(): TicTacToeBoard {
  // Each row is its own array, so writing to one row cannot change another.
  return [0, 1, 2].map(() => [null, null, null]);
}

/** The user's mark; null for a spectator. */
export function getTicTacToeMark(state: TicTacToeState, userId: UserId): TicTacToeMark | null {
  const seat = state.players.findIndex((player) => player.id === userId);
  // Every seat after the first gets O.
  return seat < 0 ? null : seat === 0 ? 'X' : 'O';
}

export function placeTicTacToeMark(
  board: TicTacToeBoard,
  { row, col }: BoardCell,
  mark: TicTacToeMark,
): TicTacToeBoard {
  // An occupied cell would be overwritten, and a position outside the board gives an equal copy.
  return board.map((cells, atRow) =>
    cells.map((cell, atCol) => (atRow === row && atCol === col ? mark : cell)),
  );
}

/** Cells of the first line of three equal marks: rows first, then columns, then diagonals. */
export function getWinnerLine(board: TicTacToeBoard): BoardCell[] | null {
  const markAt = (cell: BoardCell | undefined) => (cell ? (board[cell.row]?.[cell.col] ?? null) : null);
  // Without the null check, three empty cells would count as equal marks and win.
  const isWon = (line: BoardCell[]) =>
    markAt(line[0]) !== null && line.every((cell) => markAt(cell) === markAt(line[0]));
  // A full board without a line also gives null, so null alone does not tell a draw from a round
  // still in play.
  return ticTacToeLines.find(isWon) ?? null;
}

export function getEmptyCells(board: TicTacToeBoard): BoardCell[] {
  return board.flatMap((cells, row) => cells.flatMap((mark, col) => (mark === null ? [{ row, col }] : [])));
}

export function canPlayCell(
  state: TicTacToeState,
  userId: UserId | null | undefined,
  row: number,
  col: number,
): boolean {
  // The user check keeps a missing viewer from matching a turn that belongs to nobody. Row 3 reads
  // as undefined, which is not null, so cells outside the board are refused like filled ones.
  return (
    state.status === 'playing' &&
    !state.roundTransitionAt &&
    !state.matchTransitionAt &&
    userId != null &&
    state.currentTurnUserId === userId &&
    state.board[row]?.[col] === null
  );
}
