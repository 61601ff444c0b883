/*
 * Draws the flying piece of a checkmate in a portal on the page's body. The cinematic brings the
 * numbers: its CSS variables are set on the outer element and inherited by the parts inside, and
 * its sprite style places the target square.
 */
import { createPortal } from 'react-dom';
import { layerIndex } from '#ui/layers.ts';
import { type ChessMateCinematic, mateVariables } from './checkmateCinematic.ts';
import { ChessPieceSprite } from './PieceSprite.tsx';
import './checkmate.css';

interface MateOverlayProps {
  cinematic: ChessMateCinematic;
  atlasUrl: string | null;
  grassSkin: boolean;
}

/** Checkmate animation: the mating piece flies over the darkened page. */
export function MateOverlay({ cinematic, atlasUrl, grassSkin }: MateOverlayProps) {
  // `spriteStyle` is measured in window coordinates, so the overlay must not sit inside the board,
  // whose zoom would shift it.
  return createPortal(
    <div
      className="chess-mate-overlay"
      style={{ ...mateVariables(cinematic), zIndex: layerIndex('held') }}
      aria-hidden
    >
      <div className="chess-mate-dim" />
      <div className="chess-mate-destination" style={cinematic.spriteStyle}>
        <div className="chess-mate-impact" />
        <div className="chess-mate-actor">
          <ChessPieceSprite
            atlasUrl={atlasUrl}
            piece={cinematic.move.piece}
            grassSkin={grassSkin}
            moving
            glint
          />
        </div>
      </div>
    </div>,
    document.body,
  );
}
