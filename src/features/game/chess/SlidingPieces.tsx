/*
 * Draws pieces on their way between two squares. The start goes into `left` and `top`, while the
 * distance, scale and duration go into CSS variables for the stylesheet's animation, whose end is
 * reported to the owner.
 */
import type { CSSProperties } from 'react';
import { ChessPieceSprite } from './PieceSprite.tsx';
import type { ChessSlidingPiece } from './slides.ts';

const chessMoveSlideMs = 220;
/** Duration for a dropped piece, which is close to its square already. */
const chessSettleMs = 130;

function slideStyle({ from, to, heldAt }: ChessSlidingPiece): CSSProperties {
  // A dropped piece starts at its fractional place under the pointer. One square is 12.5% of the
  // layer but 100% of the piece: from row 6 to row 4 in column 4 gives `left` 50%, `top` 75% and
  // `--chess-move-y` -200%.
  const start = heldAt?.square ?? from;
  const style: CSSProperties & Record<`--chess-move-${string}`, string> = {
    left: `${start.col * 12.5}%`,
    top: `${start.row * 12.5}%`,
    '--chess-move-x': `${(to.col - start.col) * 100}%`,
    '--chess-move-y': `${(to.row - start.row) * 100}%`,
    '--chess-move-scale': String(heldAt?.scale ?? 1),
    '--chess-move-duration': `${heldAt ? chessSettleMs : chessMoveSlideMs}ms`,
  };
  return style;
}

interface SlidingPiecesProps {
  pieces: readonly ChessSlidingPiece[];
  atlasUrl: string | null;
  grassSkin: boolean;
  /**
   * Comes from each piece separately, so the two pieces of a castling can call it twice.
   */
  onEnd: () => void;
}

export function SlidingPieces({ pieces, atlasUrl, grassSkin, onEnd }: SlidingPiecesProps) {
  return (
    <div className="chess-layer" aria-hidden>
      {pieces.map((sliding) => (
        <div
          key={sliding.key}
          className="chess-square-box chess-moving-piece"
          style={slideStyle(sliding)}
          onAnimationEnd={onEnd}
        >
          <ChessPieceSprite atlasUrl={atlasUrl} piece={sliding.piece} grassSkin={grassSkin} moving />
        </div>
      ))}
    </div>
  );
}
