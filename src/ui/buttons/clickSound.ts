/*
 * Loads, unlocks and plays the click sound of the buttons, with one load shared by all callers.
 */
import { playCachedGameAudio, preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { mediaUrl } from '#media/mediaUrl.ts';

export const clickSoundUrl = mediaUrl('src/assets/sound/click.wav');

const silentVolume = 0.001;
/**
 * Kept after loading, so later calls get the same promise.
 */
let preload: Promise<void> | null = null;

export function preloadClickSound(): Promise<void> {
  preload ??= preloadGameAudioUrls([clickSoundUrl]);
  return preload;
}

/** Call it in the first user gesture, before which browsers block playback. */
export function unlockClickSound(): Promise<void> {
  return unlockGameAudioPlayback(clickSoundUrl);
}

export function playClickSound() {
  // Not awaited: a click never waits for the load.
  void preloadClickSound();
  const volume = getEffectiveSoundVolume();
  // At 0.001 or less nothing is played.
  if (volume > silentVolume) playCachedGameAudio(clickSoundUrl, volume);
}
