import { type BoardCell, cellKey, isSameCell } from '#rules/boardCell.ts';
import { type ChessBoard, type ChessColor, getChessPiece } from '#rules/chess/pieces.ts';
import { ChessPieceSprite } from './PieceSprite.tsx';
import { fromDisplaySquare, getSquareName } from './squares.ts';

const displaySquares: readonly BoardCell[] = Array.from({ length: 64 }, (_, place) => ({
  row: Math.floor(place / 8),
  col: place % 8,
}));

interface SquareGridProps {
  board: ChessBoard;
  viewer: ChessColor;
  /** Null for a spectator. */
  color: ChessColor | null;
  isMyTurn: boolean;
  selected: BoardCell | null;
  /** Square of the king that is in check. */
  checkedKing: BoardCell | null;
  /** Keys of squares, in display coordinates, whose piece is animated in another layer. */
  emptied: ReadonlySet<string>;
  atlasUrl: string | null;
  grassSkin: boolean;
}

/** The 64 squares in display coordinates, with the pieces that are not moving. */
export function SquareGrid({
  board,
  viewer,
  color,
  isMyTurn,
  selected,
  checkedKing,
  emptied,
  atlasUrl,
  grassSkin,
}: SquareGridProps) {
  return displaySquares.map((place, index) => {
    const square = fromDisplaySquare(place, viewer);
    const name = getSquareName(square);
    const piece = getChessPiece(board, square);
    return (
      <button
        key={name}
        type="button"
        value={index}
        className="chess-square"
        aria-label={piece ? `${name}, ${piece.color} ${piece.type}` : name}
        aria-pressed={selected !== null && isSameCell(selected, square)}
        // Not `disabled`: the keyboard's focus would be lost after every move.
        aria-disabled={!isMyTurn}
        data-highlight={checkedKing && isSameCell(checkedKing, square) ? 'check' : undefined}
        data-own={piece !== null && piece.color === color}
      >
        {piece && !emptied.has(cellKey(place)) && (
          <ChessPieceSprite atlasUrl={atlasUrl} piece={piece} grassSkin={grassSkin} />
        )}
      </button>
    );
  });
}
