/*
 * Resolves the media URLs of the arena and bomb models once, on import.
 */
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

export const arenaModelUrl = gameMediaUrl('src/features/game/hot-potato/download/3d-models/arena.glb');
export const bombModelUrl = gameMediaUrl(
  'src/features/game/hot-potato/download/3d-models/hot-potato-bomb.glb',
);
