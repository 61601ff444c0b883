import { useEffect } from 'react';
import {
  cloneCachedGameAudio,
  loadGameAudio,
  playCachedGameAudio,
  preloadGameAudioUrls,
} from '#core/audio/gameAudio.ts';
import {
  getEffectiveMusicVolume,
  getEffectiveSoundVolume,
  subscribeVolumeDucking,
} from '#core/audio/volume.ts';
import { settingsStore } from '#core/settings/store.ts';
import { gameMediaUrl } from '#runtime/media/gameMediaUrl.ts';

const chessSounds = {
  move: gameMediaUrl('src/features/game/chess/download/audio/chess-move.wav'),
  capture: gameMediaUrl('src/features/game/chess/download/audio/chess-capture.wav'),
  checkmate: gameMediaUrl('src/features/game/chess/download/audio/chess-checkmate.wav'),
};
export type ChessSound = keyof typeof chessSounds;

const musicUrl = gameMediaUrl('src/features/game/chess/download/audio/forgotten-memories.mp3');
const chessMusicGain = 0.4;

export const preloadChessSounds = () => preloadGameAudioUrls(Object.values(chessSounds));

export function playChessSound(sound: ChessSound) {
  const volume = getEffectiveSoundVolume();
  if (volume > 0) playCachedGameAudio(chessSounds[sound], volume);
}

/** Plays on and on until the returned function is called; a volume of 0 leaves the music running silently. */
function loopMusic(): () => void {
  const music = cloneCachedGameAudio(musicUrl);
  music.loop = true;
  const setVolume = () => {
    music.volume = getEffectiveMusicVolume() * chessMusicGain;
  };
  // Browsers refuse before the first gesture: the next one tries again.
  const keepPlaying = () => {
    if (document.hidden) music.pause();
    else if (music.paused) music.play().catch(() => {});
  };
  setVolume();
  keepPlaying();
  const stopFollowing = [settingsStore.subscribe(setVolume), subscribeVolumeDucking(setVolume)];
  document.addEventListener('visibilitychange', keepPlaying);
  window.addEventListener('pointerup', keepPlaying, { capture: true });
  window.addEventListener('keydown', keepPlaying, { capture: true });
  return () => {
    music.pause();
    for (const stop of stopFollowing) stop();
    document.removeEventListener('visibilitychange', keepPlaying);
    window.removeEventListener('pointerup', keepPlaying, { capture: true });
    window.removeEventListener('keydown', keepPlaying, { capture: true });
  };
}

export function useChessMusic(isActive: boolean) {
  useEffect(() => {
    if (!isActive) return;
    let stop: (() => void) | null = null;
    let isOver = false;
    // After a reload of the page the file is not in memory, and it has no address of its own.
    loadGameAudio(musicUrl).then(() => {
      if (!isOver) stop = loopMusic();
    });
    return () => {
      isOver = true;
      stop?.();
    };
  }, [isActive]);
}
