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
  /** Only read when a pawn reaches the far row; absent: queen. */
  promotion?: ChessPromotion;
}

/** A position from which a match can go on. */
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

/** Plays a move that `getLegalChessMoves` offers. */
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

/** Every legal move of a colour, without the choice of promotion. */
export function listChessMoves(position: ChessPosition, color: ChessColor): ChessMove[] {
  return listPieceCells(position.board, color).flatMap((from) =>
    getLegalChessMoves(position, color, from).map((to) => ({ from, to })),
  );
}

/** Neither side can ever mate: bare kings, one minor piece, or bishops on squares of one colour only. */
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

/** Two positions with one key offer the same moves to the same player, so they count as repeated. */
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

/** What the draw rules must remember of the moves played. */
export interface ChessHistory {
  /** Moves of either side since the last capture or pawn move. */
  quietMoves: number;
  /** Keys of the positions that can still come back. */
  positionKeys: string[];
}

/** The history of a match that begins with this position, white to move. */
export function startChessHistory(position: ChessPosition): ChessHistory {
  return { quietMoves: 0, positionKeys: [getChessPositionKey(position, 'white')] };
}

/** `position` is the one after the move, `colorToMove` the side whose turn it then is. */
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

/** How the match has ended, or null while it goes on. */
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
