import { useEffect } from 'react';
import { playCachedGameAudio, preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getEffectiveMusicVolume, subscribeVolumeDucking } from '#core/audio/volume.ts';
import { settingsStore } from '#core/settings/store.ts';
import { audibleVolume, type SoundHandle } from '#media/soundPlayback.ts';

/** Plays the music whenever its volume is above zero. Returns a function that stops it. */
function startMusicLoop(url: string, gain: number): () => void {
  let loop: SoundHandle | null = null;
  /** Seconds from the music's start, where it goes on after a pause. */
  let position = 0;
  const stop = () => {
    position = loop?.position() ?? position;
    loop?.stop();
    loop = null;
  };
  const update = () => {
    if (document.hidden) return stop();
    const volume = getEffectiveMusicVolume() * gain;
    if (loop) loop.setVolume(volume);
    else if (volume > audibleVolume) loop = playCachedGameAudio(url, volume, true, position);
  };
  // Browsers block playback before the first user gesture, so it is retried at the next one.
  const insist = () => {
    unlockGameAudioPlayback(url);
    if (loop?.element?.paused) stop();
    update();
  };

  update();
  const stopFollowing = [settingsStore.subscribe(update), subscribeVolumeDucking(update)];
  document.addEventListener('visibilitychange', update);
  window.addEventListener('pointerup', insist, { capture: true });
  window.addEventListener('keydown', insist, { capture: true });
  return () => {
    stop();
    for (const stopListening of stopFollowing) stopListening();
    document.removeEventListener('visibilitychange', update);
    window.removeEventListener('pointerup', insist, { capture: true });
    window.removeEventListener('keydown', insist, { capture: true });
  };
}

/** Loops a board's music at `gain` times the user's music volume, once the file has loaded. */
export function useMusicLoop(url: string, gain: number, isActive: boolean) {
  useEffect(() => {
    if (!isActive) return;
    let stop: (() => void) | null = null;
    let isOver = false;
    preloadGameAudioUrls([url]).then(() => {
      if (!isOver) stop = startMusicLoop(url, gain);
    });
    return () => {
      isOver = true;
      stop?.();
    };
  }, [url, gain, isActive]);
}
