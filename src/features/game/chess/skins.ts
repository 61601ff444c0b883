import type { CSSProperties } from 'react';
import { useAssetArtworkUrl } from '#board-kit/useAssetArtworkUrl.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { ChessPiece, ChessPieceType } from '#rules/chess/pieces.ts';

const defaultAtlas = gameMediaUrl('src/features/game/chess/download/textured-atlas.webp');

export const grassSkinItemId = 'chess_skin_grass';

/** Atlas URL by shop item id. */
const chessBoardSkins: Readonly<Record<string, string>> = {
  chess_skin_marble: gameMediaUrl('src/features/game/chess/download/marble-atlas.webp'),
  [grassSkinItemId]: gameMediaUrl('src/features/game/chess/download/grass-atlas.webp'),
  chess_skin_pixel: gameMediaUrl('src/features/game/chess/download/pixel-atlas.webp'),
  chess_skin_red_stone: gameMediaUrl('src/features/game/chess/download/red-stone-atlas.webp'),
};

/** Null until the picture has loaded. */
export const useChessAtlasUrl = (skinItemId: string | null): string | null =>
  useAssetArtworkUrl(chessBoardSkins[skinItemId ?? ''] ?? defaultAtlas);

/** Atlas layout in pixels: the board is the square at the top, the pieces are in two rows below. */
const atlas = { width: 1024, height: 1344 };
const crop = { size: 150, left: 37, spacing: 160, top: { white: 1029, black: 1189 } };
const chessPieceAtlasColumns: Readonly<Record<ChessPieceType, number>> = {
  king: 0,
  queen: 1,
  rook: 2,
  bishop: 3,
  knight: 4,
  pawn: 5,
};

const percent = (part: number) => `${100 * part}%`;

/** CSS background that shows the board or one piece. */
export function chessAtlasStyle(atlasUrl: string | null, piece?: ChessPiece): CSSProperties {
  if (!atlasUrl) return {};
  const background = { backgroundImage: `url("${atlasUrl}")`, backgroundRepeat: 'no-repeat' };
  if (!piece) return { ...background, backgroundSize: `100% ${percent(atlas.height / atlas.width)}` };
  const left = crop.left + crop.spacing * chessPieceAtlasColumns[piece.type];
  const top = crop.top[piece.color];
  return {
    ...background,
    backgroundSize: `${percent(atlas.width / crop.size)} ${percent(atlas.height / crop.size)}`,
    backgroundPosition: `${percent(left / (atlas.width - crop.size))} ${percent(top / (atlas.height - crop.size))}`,
  };
}
