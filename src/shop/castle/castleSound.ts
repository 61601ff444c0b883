import { playCachedGameAudio, preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { mediaUrl } from '#media/mediaUrl.ts';

const soundUrl = mediaUrl('src/assets/sound/castle-upgrade.mp3');

export function preloadCastleUpgradeSound() {
  void preloadGameAudioUrls([soundUrl]);
}

export function playCastleUpgradeSound() {
  playCachedGameAudio(soundUrl, getEffectiveSoundVolume());
}
