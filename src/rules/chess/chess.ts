import { type BoardCell, isSameCell } from '../boardCell.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';
import {
  type ChessBoard,
  type ChessColor,
  type ChessPiece,
  type ChessPromotion,
  chessBackRow,
  chessPawnRow,
  chessPawnStep,
  getChessPiece,
  getPseudoLegalMoves,
  isKingInCheck,
  oppositeChessColor,
} from './pieces.ts';

export interface ChessSideRights {
  kingSide: boolean;
  queenSide: boolean;
}
export type ChessCastlingRights = Record<ChessColor, ChessSideRights>;

export interface ChessLastMove {
  /** The piece as it stood on `from`: for a promotion, the pawn. */
  piece: ChessPiece;
  from: BoardCell;
  to: BoardCell;
  captured: ChessPiece | null;
}

/** The part of a match's state that the rules read. */
export interface ChessPosition {
  board: ChessBoard;
  castlingRights?: ChessCastlingRights;
  lastMove?: Pick<ChessLastMove, 'piece' | 'from' | 'to'> | null;
}

export interface ChessPlayer extends GamePlayer {
  color: ChessColor;
}

export interface ChessState extends TurnGameState {
  game: 'chess';
  players: ChessPlayer[];
  board: ChessBoard;
  castlingRights: ChessCastlingRights;
  lastMove: ChessLastMove | null;
  /** The colour whose king is in check. */
  checkedColor: ChessColor | null;
  /** "checkmate" when the match ended by mate. */
  endedBy: string | null;
  /** Null for the default look. */
  skinItemId: string | null;
}

/** In the order of the promotion dialog. */
export const chessPromotionPieces: readonly ChessPromotion[] = ['queen', 'rook', 'bishop', 'knight'];

const kingColumn = 4;
const castlings = {
  kingSide: { rookFrom: 7, rookTo: 5, kingTo: 6, between: [5, 6] },
  queenSide: { rookFrom: 0, rookTo: 3, kingTo: 2, between: [1, 2, 3] },
} as const;

export function isPromotionMove(piece: ChessPiece, to: BoardCell): boolean {
  return piece.type === 'pawn' && to.row === chessBackRow(oppositeChessColor(piece.color));
}

/** The rook's move of a castling; null for any other move. */
export function getCastlingRookMove(
  piece: ChessPiece,
  from: BoardCell,
  to: BoardCell,
): { from: BoardCell; to: BoardCell } | null {
  const row = chessBackRow(piece.color);
  if (piece.type !== 'king' || from.row !== row || to.row !== row || from.col !== kingColumn) return null;
  const castling = Object.values(castlings).find(({ kingTo }) => kingTo === to.col);
  return castling ? { from: { row, col: castling.rookFrom }, to: { row, col: castling.rookTo } } : null;
}

export interface AppliedChessMove {
  board: ChessBoard;
  piece: ChessPiece;
  captured: ChessPiece | null;
  /** Beside `to` after an en passant capture. */
  captureSquare: BoardCell;
  promotion: ChessPromotion | null;
}

/** Plays a move on a copy of the board, without checking that it is legal. */
export function applyChessMove(
  board: ChessBoard,
  from: BoardCell,
  to: BoardCell,
  promotion: ChessPromotion = 'queen',
): AppliedChessMove {
  const piece = getChessPiece(board, from);
  if (!piece) throw new Error('No chess piece to move');
  const next = board.map((row) => [...row]);
  const put = (cell: BoardCell, value: ChessPiece | null) => {
    next[cell.row]![cell.col] = value;
  };
  const isEnPassant = piece.type === 'pawn' && to.col !== from.col && !getChessPiece(board, to);
  const captureSquare = isEnPassant ? { row: from.row, col: to.col } : { row: to.row, col: to.col };
  const captured = getChessPiece(board, captureSquare);
  const promotedTo = isPromotionMove(piece, to) ? promotion : null;
  put(from, null);
  put(captureSquare, null);
  put(to, promotedTo ? { type: promotedTo, color: piece.color } : piece);
  const rookMove = getCastlingRookMove(piece, from, to);
  if (rookMove) {
    put(rookMove.to, getChessPiece(board, rookMove.from));
    put(rookMove.from, null);
  }
  return { board: next, piece, captured, captureSquare, promotion: promotedTo };
}

/** The king's targets by castling. Whether the target is attacked is checked with the other legal moves. */
export function getCastlingMoves(position: ChessPosition, king: BoardCell, color: ChessColor): BoardCell[] {
  const { board } = position;
  const rights = position.castlingRights?.[color];
  if (!rights || (!rights.kingSide && !rights.queenSide) || isKingInCheck(board, color)) return [];
  const moves: BoardCell[] = [];
  for (const side of ['kingSide', 'queenSide'] as const) {
    const { rookFrom, rookTo, kingTo, between } = castlings[side];
    const rook = getChessPiece(board, { row: king.row, col: rookFrom });
    if (!rights[side] || rook?.type !== 'rook' || rook.color !== color) continue;
    if (between.some((col) => getChessPiece(board, { row: king.row, col }))) continue;
    const passing = applyChessMove(board, king, { row: king.row, col: rookTo });
    if (!isKingInCheck(passing.board, color)) moves.push({ row: king.row, col: kingTo });
  }
  return moves;
}

/** The target square of an en passant capture, available right after the opponent's double step. */
export function getEnPassantMove(
  { board, lastMove }: ChessPosition,
  from: BoardCell,
  color: ChessColor,
): BoardCell | null {
  const enemy = oppositeChessColor(color);
  const step = chessPawnStep(enemy);
  const startRow = chessPawnRow(enemy);
  if (lastMove?.piece.type !== 'pawn' || lastMove.piece.color !== enemy) return null;
  const { from: start, to: end } = lastMove;
  const isDoubleStep = start.row === startRow && end.row === startRow + 2 * step && start.col === end.col;
  if (!isDoubleStep || end.row !== from.row || Math.abs(end.col - from.col) !== 1) return null;
  const pawn = getChessPiece(board, end);
  const passed = { row: startRow + step, col: end.col };
  const isStillThere = pawn?.type === 'pawn' && pawn.color === enemy;
  return isStillThere && !getChessPiece(board, passed) ? passed : null;
}

/** Legal targets of the piece on `from`; empty when it does not belong to `color`. */
export function getLegalChessMoves(position: ChessPosition, color: ChessColor, from: BoardCell): BoardCell[] {
  const { board } = position;
  const piece = getChessPiece(board, from);
  if (piece?.color !== color) return [];
  const targets = getPseudoLegalMoves(board, from, piece);
  if (piece.type === 'king' && from.row === chessBackRow(color) && from.col === kingColumn) {
    targets.push(...getCastlingMoves(position, from, color));
  }
  const enPassant = piece.type === 'pawn' ? getEnPassantMove(position, from, color) : null;
  if (enPassant) targets.push(enPassant);
  return targets.filter(
    (to) =>
      getChessPiece(board, to)?.type !== 'king' &&
      !isKingInCheck(applyChessMove(board, from, to).board, color),
  );
}

/** Castling rights are lost by a king's move, by a rook's move from its corner and by a capture there. */
export function getRightsAfterChessMove(
  rights: ChessCastlingRights,
  piece: ChessPiece,
  from: BoardCell,
  to: BoardCell,
): ChessCastlingRights {
  const keeps = (color: ChessColor, rookColumn: number) => {
    const corner = { row: chessBackRow(color), col: rookColumn };
    const kingMoved = piece.type === 'king' && piece.color === color;
    return !kingMoved && !isSameCell(from, corner) && !isSameCell(to, corner);
  };
  const after = (color: ChessColor): ChessSideRights => ({
    kingSide: rights[color].kingSide && keeps(color, castlings.kingSide.rookFrom),
    queenSide: rights[color].queenSide && keeps(color, castlings.queenSide.rookFrom),
  });
  return { white: after('white'), black: after('black') };
}
