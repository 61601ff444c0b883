import { memo } from 'react';
import type { ChessPiece } from '#runtime/rules/chess/pieces.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { chessAtlasStyle } from './skins.ts';

interface ChessPieceSpriteProps {
  /** null while the picture is on its way. */
  atlasUrl: string | null;
  piece: ChessPiece;
  /** Standing pieces, taller than their square. */
  grassSkin: boolean;
  /** In the air: dragged, sliding or giving mate. */
  moving?: boolean;
  /** Light runs over the piece. */
  glint?: boolean;
}

/** A piece in its square, which is the parent element. */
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
