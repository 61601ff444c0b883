/*
 * Defines the board and works out where pieces can move and which squares they attack, without
 * knowing about turns, castling or en passant. Moves are generated from step tables: pawns have
 * their own rules, knights and kings take single steps, and the other pieces slide until something
 * stops them. The attack test uses the same tables in reverse, starting at the target square, and
 * the check test applies it to the king's square. The functions keep no state and do not change
 * the board they are given. Legal moves are built on top of this by trying a move and asking
 * `isKingInCheck` about the result.
 */
import type { BoardCell } from '../boardCell.ts';

export type ChessColor = 'white' | 'black';
export type ChessPieceType = 'king' | 'queen' | 'rook' | 'bishop' | 'knight' | 'pawn';
export type ChessPromotion = 'queen' | 'rook' | 'bishop' | 'knight';

export interface ChessPiece {
  type: ChessPieceType;
  color: ChessColor;
}

/** 8 rows of 8 squares; row 0 is black's back row, row 7 white's, column 0 the a-file. */
export type ChessBoard = (ChessPiece | null)[][];

/** Row and column step. */
type Direction = readonly [number, number];

const diagonals: readonly Direction[] = [
  [-1, -1],
  [-1, 1],
  [1, -1],
  [1, 1],
];
const straights: readonly Direction[] = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
];
/**
 * Used for the queen's moves and for the outward search in `isSquareAttacked`.
 */
const allDirections = [...diagonals, ...straights];
const knightJumps: readonly Direction[] = [
  [-2, -1],
  [-2, 1],
  [-1, -2],
  [-1, 2],
  [1, -2],
  [1, 2],
  [2, -1],
  [2, 1],
];
const kingSteps: readonly Direction[] = [
  [-1, -1],
  [-1, 0],
  [-1, 1],
  [0, -1],
  [0, 1],
  [1, -1],
  [1, 0],
  [1, 1],
];

export function oppositeChessColor(color: ChessColor): ChessColor {
  return color === 'white' ? 'black' : 'white';
}

export function chessBackRow(color: ChessColor): number {
  return color === 'white' ? 7 : 0;
}

/** Row offset of a pawn's step: 1 or -1. */
export function chessPawnStep(color: ChessColor): number {
  // Row 0 is black's side, so white moves towards lower rows.
  return color === 'white' ? -1 : 1;
}

export function chessPawnRow(color: ChessColor): number {
  return color === 'white' ? 6 : 1;
}

export function isOnChessBoard({ row, col }: BoardCell): boolean {
  // The integer test also rejects NaN and fractions, which would pass or confuse a plain range
  // check.
  return Number.isInteger(row) && Number.isInteger(col) && row >= 0 && row < 8 && col >= 0 && col < 8;
}

export function getChessPiece(board: ChessBoard, cell: BoardCell): ChessPiece | null {
  // Null means either an empty square or one off the board. Callers for whom the difference
  // matters must also ask `isOnChessBoard`.
  return board[cell.row]?.[cell.col] ?? null;
}

/** True for a square on the board that is empty or occupied by the other colour. */
export function isFreeOrEnemy(board: ChessBoard, cell: BoardCell, color: ChessColor): boolean {
  // The board test is essential: a square beyond the edge reads as empty, and a sliding piece
  // would otherwise run on without end.
  return isOnChessBoard(cell) && getChessPiece(board, cell)?.color !== color;
}

function getPawnMoves(board: ChessBoard, from: BoardCell, color: ChessColor): BoardCell[] {
  const step = chessPawnStep(color);
  const moves: BoardCell[] = [];
  const next = { row: from.row + step, col: from.col };
  if (isOnChessBoard(next) && !getChessPiece(board, next)) {
    moves.push(next);
    // Looked at only when the first square is free, so a pawn cannot jump over a piece. A white
    // pawn on row 6 gets rows 5 and 4.
    const second = { row: from.row + 2 * step, col: from.col };
    if (from.row === chessPawnRow(color) && !getChessPiece(board, second)) moves.push(second);
  }
  for (const side of [-1, 1]) {
    const target = { row: from.row + step, col: from.col + side };
    // No board test is needed here, as a square beyond the edge yields null and a capture requires
    // a piece.
    const piece = getChessPiece(board, target);
    if (piece && piece.color !== color) moves.push(target);
  }
  return moves;
}

function getStepMoves(
  board: ChessBoard,
  from: BoardCell,
  color: ChessColor,
  steps: readonly Direction[],
): BoardCell[] {
  return steps
    .map(([row, col]) => ({ row: from.row + row, col: from.col + col }))
    .filter((target) => isFreeOrEnemy(board, target, color));
}

function getSlidingMoves(
  board: ChessBoard,
  from: BoardCell,
  color: ChessColor,
  directions: readonly Direction[],
): BoardCell[] {
  const moves: BoardCell[] = [];
  for (const [rowStep, colStep] of directions) {
    let target = { row: from.row + rowStep, col: from.col + colStep };
    // Stops before the edge or a piece of the same colour. An enemy piece passes this test, is
    // added as a capture and then ends the line at the break.
    while (isFreeOrEnemy(board, target, color)) {
      moves.push(target);
      // `target` is replaced below and not modified, because the object has already been stored in
      // `moves`.
      if (getChessPiece(board, target)) break;
      target = { row: target.row + rowStep, col: target.col + colStep };
    }
  }
  return moves;
}

/** Targets by the piece's movement alone: without check test, castling and en passant. */
export function getPseudoLegalMoves(board: ChessBoard, from: BoardCell, piece: ChessPiece): BoardCell[] {
  switch (piece.type) {
    case 'pawn':
      return getPawnMoves(board, from, piece.color);
    case 'knight':
      return getStepMoves(board, from, piece.color, knightJumps);
    case 'bishop':
      return getSlidingMoves(board, from, piece.color, diagonals);
    case 'rook':
      return getSlidingMoves(board, from, piece.color, straights);
    case 'queen':
      return getSlidingMoves(board, from, piece.color, allDirections);
    case 'king':
      return getStepMoves(board, from, piece.color, kingSteps);
  }
}

/** Position of a colour's king; null without one. */
export function findKing(board: ChessBoard, color: ChessColor): BoardCell | null {
  for (const [row, squares] of board.entries()) {
    // `findIndex` gives -1 for a row without this king, and column 0 is a valid result, hence the
    // comparison with 0.
    const col = squares.findIndex((piece) => piece?.type === 'king' && piece.color === color);
    if (col >= 0) return { row, col };
  }
  return null;
}

/**
 * Searches outwards from the cell, which is much faster than listing every enemy move. For a cell with a piece of the
 * attacking colour only pawns and king count, as the others cannot move there.
 */
export function isSquareAttacked(board: ChessBoard, cell: BoardCell, byColor: ChessColor): boolean {
  const { row, col } = cell;
  const holds = (type: ChessPieceType, atRow: number, atCol: number): boolean => {
    const piece = board[atRow]?.[atCol];
    return piece?.type === type && piece.color === byColor;
  };
  // Looks against the pawn's direction: a white pawn steps by -1, so one that attacks row 4 stands
  // on row 5, in a neighbouring column.
  const pawnRow = row - chessPawnStep(byColor);
  if (holds('pawn', pawnRow, col - 1) || holds('pawn', pawnRow, col + 1)) return true;
  if (kingSteps.some(([rowStep, colStep]) => holds('king', row + rowStep, col + colStep))) return true;
  // Has to come after the pawn and king tests, which also count for a square held by the
  // attacker's own piece. That is what keeps a king from capturing a protected pawn or a piece
  // beside the enemy king.
  if (!isFreeOrEnemy(board, cell, byColor)) return false;
  if (knightJumps.some(([rowStep, colStep]) => holds('knight', row + rowStep, col + colStep))) return true;
  return allDirections.some(([rowStep, colStep]) => {
    let distance = 1;
    // Walks over empty squares. Beyond the edge the value is undefined, not null, so the loop ends
    // there and `piece` is undefined too.
    while (board[row + distance * rowStep]?.[col + distance * colStep] === null) distance += 1;
    const piece = board[row + distance * rowStep]?.[col + distance * colStep];
    // When both steps are nonzero the line is a diagonal, where a bishop attacks; otherwise a rook
    // does. The queen counts on both.
    const slider = rowStep !== 0 && colStep !== 0 ? 'bishop' : 'rook';
    return piece?.color === byColor && (piece.type === 'queen' || piece.type === slider);
  });
}

/** A missing king counts as in check. */
export function isKingInCheck(board: ChessBoard, color: ChessColor): boolean {
  const king = findKing(board, color);
  // The null test must come first, as the search needs a cell. Counting a missing king as check
  // means that a side without one has no legal moves.
  return king === null || isSquareAttacked(board, king, oppositeChessColor(color));
}
