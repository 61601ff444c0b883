import { type ChessBoard, type ChessColor, type ChessPieceType, chessBackRow } from '#rules/chess/pieces.ts';

/** In hundredths of a pawn. */
export const pieceValues: Record<ChessPieceType, number> = {
  pawn: 100,
  knight: 320,
  bishop: 330,
  rook: 500,
  queen: 900,
  king: 0,
};

const countedValues: Record<ChessPieceType, number> = {
  pawn: 1,
  knight: 3,
  bishop: 3,
  rook: 5,
  queen: 9,
  king: 0,
};

/** Material of a colour in pawns, with the usual values. */
export const countMaterial = (board: ChessBoard, color: ChessColor): number =>
  board.flat().reduce((sum, piece) => sum + (piece?.color === color ? countedValues[piece.type] : 0), 0);

/** 0 in the corners to 6 in the centre. */
const centrality = (row: number, col: number) => 7 - Math.abs(row - 3.5) - Math.abs(col - 3.5);

/** Positional bonus of a piece, in hundredths of a pawn. `rank`: rows from its own back row. */
function placeValue(type: ChessPieceType, rank: number, col: number, centre: number, isEndgame: boolean) {
  switch (type) {
    case 'pawn':
      if (isEndgame) return rank * rank * 3;
      return rank * rank + (col === 3 || col === 4 ? rank * 9 : 0) - (col === 2 ? 0 : rank);
    case 'knight':
      return centre * 9 - (rank === 0 ? 20 : 0);
    case 'bishop':
      return centre * 4 - (rank === 0 ? 20 : 0);
    case 'rook':
      return (rank === 6 ? 25 : 0) + (rank === 0 && (col === 3 || col === 4) ? 10 : 0);
    case 'queen':
      return isEndgame ? centre * 4 : centre - rank * 3;
    case 'king':
      if (isEndgame) return centre * 10;
      return -rank * 40 + (col === 6 || col === 2 ? 40 : 0) - (col >= 3 && col <= 5 ? 10 : 0);
  }
}

interface Placement {
  isOwn: boolean;
  type: ChessPieceType;
  rank: number;
  row: number;
  col: number;
}

/** Score of the position for this colour, in hundredths of a pawn. */
export function evaluateChess(board: ChessBoard, color: ChessColor): number {
  let value = 0;
  let officers = 0;
  const placements: Placement[] = [];
  for (let row = 0; row < 8; row += 1) {
    const squares = board[row]!;
    for (let col = 0; col < 8; col += 1) {
      const piece = squares[col];
      if (!piece) continue;
      const isOwn = piece.color === color;
      value += isOwn ? pieceValues[piece.type] : -pieceValues[piece.type];
      if (piece.type !== 'pawn') officers += pieceValues[piece.type];
      const rank = Math.abs(row - chessBackRow(piece.color));
      placements.push({ isOwn, type: piece.type, rank, row, col });
    }
  }
  const isEndgame = officers <= 2600;
  for (const { col, isOwn, rank, row, type } of placements) {
    const place = placeValue(type, rank, col, centrality(row, col), isEndgame);
    value += isOwn ? place : -place;
  }
  return value;
}
