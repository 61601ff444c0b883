import type { BoardCell } from '#rules/boardCell.ts';
import type { ChessState } from '#rules/chess/chess.ts';
import type { ChessColor } from '#rules/chess/pieces.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Null for a spectator. */
export const getChessColor = ({ players }: ChessState, userId: UserId | null): ChessColor | null =>
  players.find(({ id }) => id === userId)?.color ?? null;

/** Converts board to display coordinates: black sees the board rotated by 180 degrees. */
export const toDisplaySquare = ({ row, col }: BoardCell, viewer: ChessColor): BoardCell =>
  viewer === 'black' ? { row: 7 - row, col: 7 - col } : { row, col };

/** Rotating by 180 degrees is its own inverse. */
export const fromDisplaySquare = toDisplaySquare;

/** Algebraic notation, such as "e2". */
export const getSquareName = ({ row, col }: BoardCell) => `${'abcdefgh'.charAt(col)}${8 - row}`;

/** Every square that a piece passes, including both ends; a knight only has these. */
export function chessMovePath(from: BoardCell, to: BoardCell): BoardCell[] {
  const rows = to.row - from.row;
  const cols = to.col - from.col;
  const isLine = rows === 0 || cols === 0 || Math.abs(rows) === Math.abs(cols);
  if (!isLine) return [from, to];
  const steps = Math.max(Math.abs(rows), Math.abs(cols));
  return Array.from({ length: steps + 1 }, (_, step) => ({
    row: from.row + step * Math.sign(rows),
    col: from.col + step * Math.sign(cols),
  }));
}
