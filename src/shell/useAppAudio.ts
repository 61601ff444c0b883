/*
 * Ties the app's sound to its state: started or not, in a match or not.
 */
import { useEffect } from 'react';
import {
  enableBackgroundMusic,
  preloadBackgroundMusic,
  setBackgroundMusicSuppressed,
} from '#core/audio/backgroundMusic.ts';
import { installFirstGestureAudioUnlock } from '#core/audio/firstGesture.ts';
import { preloadClickSound } from '#ui/buttons/clickSound.ts';

/** Plays the app's music, except during a match. */
export function useAppAudio(isStarted: boolean, isGame: boolean) {
  useEffect(installFirstGestureAudioUnlock, []);

  // Effects run in the order written, so the music is already suppressed when the effect below
  // enables it in the same pass.
  useEffect(() => setBackgroundMusicSuppressed(isGame), [isGame]);

  useEffect(() => {
    if (!isStarted) return;
    preloadClickSound();
    preloadBackgroundMusic();
    enableBackgroundMusic();
  }, [isStarted]);
}
