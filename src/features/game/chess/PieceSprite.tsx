import { memo } from 'react';
import type { ChessPiece } from '#rules/chess/pieces.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { chessAtlasStyle } from './skins.ts';

interface ChessPieceSpriteProps {
  /** Null while the picture is loading. */
  atlasUrl: string | null;
  piece: ChessPiece;
  /** The grass skin's pieces stand upright and are taller than their square. */
  grassSkin: boolean;
  /** The piece is dragged, sliding or part of the checkmate animation. */
  moving?: boolean;
  /** Animates a highlight across the piece. */
  glint?: boolean;
}

/** A piece; fills the parent element, which is its square. */
export const ChessPieceSprite = memo(function ChessPieceSprite({
  atlasUrl,
  piece,
  grassSkin,
  moving = false,
  glint = false,
}: ChessPieceSpriteProps) {
  const picture = chessAtlasStyle(atlasUrl, piece);
  return (
    <span
      role="img"
      aria-label={`${piece.color} ${piece.type}`}
      className={joinClasses('chess-piece', grassSkin && 'chess-piece--grass')}
      data-moving={moving}
    >
      {grassSkin && atlasUrl && !glint && (
        <>
          <span className="chess-piece-long-shadow" />
          <span className="chess-piece-contact-shadow" />
        </>
      )}
      <span className="chess-piece-picture" style={picture}>
        {glint && atlasUrl && (
          <span
            className="chess-mate-glint"
            style={{
              maskImage: picture.backgroundImage,
              maskSize: picture.backgroundSize,
              maskPosition: picture.backgroundPosition,
              maskRepeat: 'no-repeat',
            }}
          />
        )}
      </span>
    </span>
  );
});
