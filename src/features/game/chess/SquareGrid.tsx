import { type BoardCell, cellKey, isSameCell } from '#runtime/rules/boardCell.ts';
import { type ChessBoard, type ChessColor, getChessPiece } from '#runtime/rules/chess/pieces.ts';
import { ChessPieceSprite } from './PieceSprite.tsx';
import { fromDisplaySquare, getSquareName } from './squares.ts';

const displaySquares: readonly BoardCell[] = Array.from({ length: 64 }, (_, place) => ({
  row: Math.floor(place / 8),
  col: place % 8,
}));

interface SquareGridProps {
  board: ChessBoard;
  viewer: ChessColor;
  /** null for somebody who only watches. */
  color: ChessColor | null;
  isMyTurn: boolean;
  selected: BoardCell | null;
  /** The king that is in check. */
  checkedKing: BoardCell | null;
  /** Keys of the squares whose piece is drawn elsewhere at the moment, as the viewer sees them. */
  emptied: ReadonlySet<string>;
  atlasUrl: string | null;
  grassSkin: boolean;
}

/** The 64 squares from the viewer's side, with the pieces that rest on them. */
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
        disabled={!isMyTurn}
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
