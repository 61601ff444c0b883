import { type BoardCell, isSameCell } from '../boardCell.ts';
import {
  applyChessMove,
  type ChessCastlingRights,
  type ChessLastMove,
  type ChessPosition,
  getEnPassantMove,
  getLegalChessMoves,
  getRightsAfterChessMove,
} from './chess.ts';
import {
  type ChessBoard,
  type ChessColor,
  type ChessPieceType,
  type ChessPromotion,
  isKingInCheck,
} from './pieces.ts';

export interface ChessMove {
  from: BoardCell;
  to: BoardCell;
  /** Used only when a pawn reaches the last row; queen by default. */
  promotion?: ChessPromotion;
}

/** A position with everything that is needed to continue the match. */
export interface PlayableChessPosition extends ChessPosition {
  castlingRights: ChessCastlingRights;
  lastMove: ChessLastMove | null;
}

const backRowPieces: readonly ChessPieceType[] = [
  'rook',
  'knight',
  'bishop',
  'queen',
  'king',
  'bishop',
  'knight',
  'rook',
];

export function createChessPosition(): PlayableChessPosition {
  const emptyRow = () => new Array<null>(8).fill(null);
  const backRow = (color: ChessColor) => backRowPieces.map((type) => ({ type, color }));
  const pawnRow = (color: ChessColor) => backRowPieces.map(() => ({ type: 'pawn' as const, color }));
  return {
    board: [
      backRow('black'),
      pawnRow('black'),
      emptyRow(),
      emptyRow(),
      emptyRow(),
      emptyRow(),
      pawnRow('white'),
      backRow('white'),
    ],
    castlingRights: {
      white: { kingSide: true, queenSide: true },
      black: { kingSide: true, queenSide: true },
    },
    lastMove: null,
  };
}

/** Plays a move, which must be one of `getLegalChessMoves`. */
export function playChessMove(position: PlayableChessPosition, move: ChessMove): PlayableChessPosition {
  const { board, piece, captured } = applyChessMove(position.board, move.from, move.to, move.promotion);
  return {
    board,
    castlingRights: getRightsAfterChessMove(position.castlingRights, piece, move.from, move.to),
    lastMove: { piece, from: move.from, to: move.to, captured },
  };
}

function listPieceCells(board: ChessBoard, color: ChessColor): BoardCell[] {
  return board.flatMap((squares, row) =>
    squares.flatMap((piece, col) => (piece?.color === color ? [{ row, col }] : [])),
  );
}

/** Every legal move of a colour; promotions are listed once. */
export function listChessMoves(position: ChessPosition, color: ChessColor): ChessMove[] {
  return listPieceCells(position.board, color).flatMap((from) =>
    getLegalChessMoves(position, color, from).map((to) => ({ from, to })),
  );
}

/** Neither side can checkmate: bare kings, one minor piece, or only bishops on squares of one colour. */
export function hasInsufficientMaterial(board: ChessBoard): boolean {
  const minors: { type: ChessPieceType; squareColor: number }[] = [];
  for (const [row, squares] of board.entries()) {
    for (const [col, piece] of squares.entries()) {
      if (!piece || piece.type === 'king') continue;
      if (piece.type !== 'bishop' && piece.type !== 'knight') return false;
      minors.push({ type: piece.type, squareColor: (row + col) % 2 });
    }
  }
  return (
    minors.length <= 1 ||
    minors.every(({ type, squareColor }) => type === 'bishop' && squareColor === minors[0]?.squareColor)
  );
}

/** Positions with the same key count as repeated: they offer the same moves to the same player. */
export function getChessPositionKey(position: ChessPosition, colorToMove: ChessColor): string {
  const { board, castlingRights } = position;
  const pieces = board.map((squares) =>
    squares.map((piece) => {
      if (!piece) return '.';
      const letter = piece.type === 'knight' ? 'n' : piece.type.charAt(0);
      return piece.color === 'white' ? letter.toUpperCase() : letter;
    }),
  );
  const rights = [castlingRights?.white, castlingRights?.black].flatMap((side) => [
    Number(side?.kingSide ?? false),
    Number(side?.queenSide ?? false),
  ]);
  const enPassantColumns = listPieceCells(board, colorToMove).flatMap((from) => {
    const isPawn = board[from.row]?.[from.col]?.type === 'pawn';
    const target = isPawn ? getEnPassantMove(position, from, colorToMove) : null;
    if (!target) return [];
    const legalMoves = getLegalChessMoves(position, colorToMove, from);
    return legalMoves.some((to) => isSameCell(to, target)) ? [target.col] : [];
  });
  return `${pieces.flat().join('')}${colorToMove}${rights.join('')}${enPassantColumns.join('')}`;
}

/** Data about earlier moves for the draw rules. */
export interface ChessHistory {
  /** Half moves since the last capture or pawn move. */
  quietMoves: number;
  /** Keys of earlier positions that can still be repeated. */
  positionKeys: string[];
}

/** History of a match that starts with this position, white to move. */
export function startChessHistory(position: ChessPosition): ChessHistory {
  return { quietMoves: 0, positionKeys: [getChessPositionKey(position, 'white')] };
}

/** `position` is the one after the move, `colorToMove` the side that moves next. */
export function extendChessHistory(
  history: ChessHistory,
  position: PlayableChessPosition,
  colorToMove: ChessColor,
): ChessHistory {
  const { lastMove } = position;
  const key = getChessPositionKey(position, colorToMove);
  const isQuiet = lastMove !== null && lastMove.piece.type !== 'pawn' && lastMove.captured === null;
  return isQuiet
    ? { quietMoves: history.quietMoves + 1, positionKeys: [...history.positionKeys, key] }
    : { quietMoves: 0, positionKeys: [key] };
}

export type ChessEnding = 'checkmate' | 'stalemate' | 'draw';

/** The result in this position, or null when the match continues. */
export function judgeChessPosition(
  position: ChessPosition,
  colorToMove: ChessColor,
  history: ChessHistory,
): ChessEnding | null {
  if (listChessMoves(position, colorToMove).length === 0) {
    return isKingInCheck(position.board, colorToMove) ? 'checkmate' : 'stalemate';
  }
  const latestKey = history.positionKeys.at(-1);
  const repetitions = history.positionKeys.filter((key) => key === latestKey).length;
  const isDraw = history.quietMoves >= 100 || repetitions >= 3 || hasInsufficientMaterial(position.board);
  return isDraw ? 'draw' : null;
}
