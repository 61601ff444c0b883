/*
 * Holds the names, colours and tile images of the floor, shared by the panel and the 3D view.
 */
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { ColorFloorColor, ColorFloorRound } from '#rules/records/realtime.ts';

export interface FloorColor {
  name: string;
  /** Of the tiles. */
  floor: string;
  /** Lighter, for the panel over the 3D view. */
  swatch: string;
}

/**
 * The `Record` type makes the compiler demand an entry for each colour a round can name as its
 * target.
 */
export const colorFloorPalette: Readonly<Record<ColorFloorColor, FloorColor>> = {
  red: { name: 'قرمز', floor: '#d52748', swatch: '#f9657b' },
  blue: { name: 'آبی', floor: '#145de0', swatch: '#68a6ff' },
  yellow: { name: 'زرد', floor: '#e8af13', swatch: '#ffdc64' },
  green: { name: 'سبز', floor: '#129252', swatch: '#59e39d' },
};

/**
 * Wider than the target colours: a tile can also be white, which has a texture below but no
 * palette entry.
 */
export type TileKey = ColorFloorRound['tiles'][number];

export const colorFloorTileTextures: Readonly<Record<TileKey, string>> = {
  red: gameMediaUrl('src/features/game/color-floor/download/images/tile-red.jpg'),
  blue: gameMediaUrl('src/features/game/color-floor/download/images/tile-blue.jpg'),
  yellow: gameMediaUrl('src/features/game/color-floor/download/images/tile-yellow.jpg'),
  green: gameMediaUrl('src/features/game/color-floor/download/images/tile-green.jpg'),
  white: gameMediaUrl('src/features/game/color-floor/download/images/tile-white.jpg'),
};
