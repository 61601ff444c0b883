import { type BoardCell, cellKey } from '#rules/boardCell.ts';
import { type ChessLastMove, getCastlingRookMove } from '#rules/chess/chess.ts';
import { type ChessBoard, type ChessColor, type ChessPiece, getChessPiece } from '#rules/chess/pieces.ts';
import { fromDisplaySquare, toDisplaySquare } from './squares.ts';

/** A moving piece, in display coordinates. */
export interface ChessSlidingPiece {
  key: string;
  piece: ChessPiece;
  from: BoardCell;
  to: BoardCell;
  /** Where a dragged piece was dropped; without it the piece starts on `from`. */
  heldAt?: HeldPlace;
}

/** Position and size of a dragged piece. */
export interface HeldPlace {
  /** In squares, with fractions. */
  square: BoardCell;
  /** Factor on its size on the board. */
  scale: number;
}

const moveKey = (from: BoardCell, to: BoardCell) => `${cellKey(from)}-${cellKey(to)}`;

/** Identifies a move within the match: nobody plays the same squares twice in a row. */
export const getMoveKey = (lastMove: ChessLastMove | null): string | null =>
  lastMove && moveKey(lastMove.from, lastMove.to);

/** The pieces of the last move: the moved one, then the rook of a castling. */
export function getMovingPieces(
  board: ChessBoard,
  lastMove: ChessLastMove | null,
  viewer: ChessColor,
): ChessSlidingPiece[] {
  if (!lastMove) return [];
  const { piece, from, to } = lastMove;
  const rookMove = getCastlingRookMove(piece, from, to);
  return [{ from, to }, ...(rookMove ? [rookMove] : [])].flatMap((move) => {
    const moved = getChessPiece(board, move.to);
    if (!moved) return [];
    const [start, end] = [toDisplaySquare(move.from, viewer), toDisplaySquare(move.to, viewer)];
    return [{ key: moveKey(move.from, move.to), piece: moved, from: start, to: end }];
  });
}

/** Pieces that slide back after a move was refused. */
export const getReturningPieces = (
  board: ChessBoard,
  moved: readonly ChessSlidingPiece[],
  viewer: ChessColor,
): ChessSlidingPiece[] =>
  moved.flatMap(({ key, from, to }) => {
    const piece = getChessPiece(board, fromDisplaySquare(from, viewer));
    return piece ? [{ key: `${key}-back`, piece, from: to, to: from }] : [];
  });
