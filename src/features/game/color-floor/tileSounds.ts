/*
 * Ties each tile sound to its file and its own gain, and plays it at the effective sound volume
 * times that gain.
 */
import { playCachedGameAudio } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

export type TileSound = 'rattle' | 'fall';

const sounds: Record<TileSound, { url: string; gain: number }> = {
  rattle: { url: gameMediaUrl('src/features/game/color-floor/download/audio/tile-rattle.wav'), gain: 0.24 },
  fall: { url: gameMediaUrl('src/features/game/color-floor/download/audio/tile-fall.wav'), gain: 0.46 },
};

export const colorFloorTileSounds = Object.values(sounds).map(({ url }) => url);

export function playTileSound(kind: TileSound) {
  const { gain, url } = sounds[kind];
  const volume = getEffectiveSoundVolume() * gain;
  // A volume of 0.004 makes the rattle 0.00096, which is not played at all.
  if (volume > 0.001 && !document.hidden) playCachedGameAudio(url, volume);
}
