/*
 * Builds a token's Persian label from its colour, number and place on the board.
 */
import {
  isAtLudoBase,
  isInLudoHome,
  type LudoToken,
  ludoHomeStartProgress,
  ludoTrackLength,
} from '#rules/ludo/ludo.ts';
import { getLudoColor } from './geometry.ts';

function describePlace(progress: number): string {
  if (isAtLudoBase(progress)) return 'در خانه';
  // Places count from one: progress 40, the first home square, is read as 1, and so is progress 0
  // on the track.
  if (isInLudoHome(progress)) return `ستون رنگی، ${progress - ludoHomeStartProgress + 1}`;
  return `مسیر، ${progress + 1} از ${ludoTrackLength}`;
}

/** A token's name for screen readers. */
export const getLudoTokenLabel = (colorIndex: number, { index, progress }: LudoToken) =>
  `مهرهٔ ${getLudoColor(colorIndex).label} ${index + 1}، ${describePlace(progress)}`;
