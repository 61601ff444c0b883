import { gameMediaFiles } from './gameMediaFiles.generated.ts';
import { getMediaBase } from './mediaBase.ts';

export type GameMediaSource = keyof typeof gameMediaFiles;

export const isGameMediaSource = (source: string): source is GameMediaSource =>
  Object.hasOwn(gameMediaFiles, source);

/** Asset key of a game's picture, sound or model; only the asset manager can read it. */
export const gameMediaUrl = (source: GameMediaSource) => `${getMediaBase()}/${gameMediaFiles[source]}`;
