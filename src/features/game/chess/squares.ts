import type { BoardCell } from '#runtime/rules/boardCell.ts';
import type { ChessState } from '#runtime/rules/chess/chess.ts';
import type { ChessColor } from '#runtime/rules/chess/pieces.ts';

/** null for somebody who only watches. */
export const getChessColor = ({ players }: ChessState, userId: string | null): ChessColor | null =>
  players.find(({ id }) => id === userId)?.color ?? null;

/** Where a square of the board lies on the screen: black sees the board turned by half. */
export const toDisplaySquare = ({ row, col }: BoardCell, viewer: ChessColor): BoardCell =>
  viewer === 'black' ? { row: 7 - row, col: 7 - col } : { row, col };

/** Half a turn is its own way back. */
export const fromDisplaySquare = toDisplaySquare;

/** As players write it: "e2". */
export const getSquareName = ({ row, col }: BoardCell) => `${'abcdefgh'.charAt(col)}${8 - row}`;

/** Every square that a piece passes, with both ends; a knight touches only these. */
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
