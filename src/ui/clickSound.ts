/*
 * Loads the click sound and plays it at the volume in force at that moment, so a changed setting
 * counts from the next click.
 */
import { playCachedGameAudio, preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { mediaUrl } from '#runtime/media/mediaUrl.ts';

export const clickSoundUrl = mediaUrl('src/assets/sound/click.wav');

export const preloadClickSound = () => preloadGameAudioUrls([clickSoundUrl]);

export function playClickSound() {
  playCachedGameAudio(clickSoundUrl, getEffectiveSoundVolume());
}
