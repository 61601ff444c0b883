import { type BoardCell, cellKey } from '#rules/boardCell.ts';
import { type ChessLastMove, type ChessPosition, getLegalChessMoves } from '#rules/chess/chess.ts';
import { type ChessColor, getChessPiece } from '#rules/chess/pieces.ts';
import { chessMovePath, toDisplaySquare } from './squares.ts';

export interface ChessHighlight {
  /** In display coordinates. */
  square: BoardCell;
  kind: 'legal' | 'capture';
}

/** Highlights by square key, in board coordinates. */
export type ChessHighlights = ReadonlyMap<string, ChessHighlight>;

export const noHighlights: ChessHighlights = new Map();

/** The selected square and the legal targets of its piece. */
export function getChessTargetHighlights(
  position: ChessPosition,
  color: ChessColor,
  selected: BoardCell,
  viewer: ChessColor,
): ChessHighlights {
  const { board } = position;
  const isPawn = getChessPiece(board, selected)?.type === 'pawn';
  const highlight = (cell: BoardCell, isCapture: boolean): [string, ChessHighlight] => [
    cellKey(cell),
    { square: toDisplaySquare(cell, viewer), kind: isCapture ? 'capture' : 'legal' },
  ];
  const targets = getLegalChessMoves(position, color, selected).map((to) => {
    // An en passant capture takes the pawn beside the target.
    const isCapture = getChessPiece(board, to) !== null || (isPawn && to.col !== selected.col);
    return highlight(to, isCapture);
  });
  return new Map([highlight(selected, false), ...targets]);
}

/** Squares of a move, which glow for a moment. */
export interface ChessMoveTrail {
  id: number;
  squares: [key: string, highlight: ChessHighlight][];
}

export function createMoveTrail(
  id: number,
  { from, to, captured }: ChessLastMove,
  viewer: ChessColor,
): ChessMoveTrail {
  const path = chessMovePath(from, to);
  const squares = path.map((cell, index): ChessMoveTrail['squares'][number] => {
    const kind = captured && index === path.length - 1 ? 'capture' : 'legal';
    return [cellKey(cell), { square: toDisplaySquare(cell, viewer), kind }];
  });
  return { id, squares };
}
