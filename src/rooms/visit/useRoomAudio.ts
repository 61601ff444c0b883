import { useEffect } from 'react';
import { unlockAudio } from '#core/voice/controls.ts';
import { findGame } from '#features/game/games.ts';
import { preloadClickSound, unlockClickSound } from '#ui/buttons/clickSound.ts';
import { preloadPlayerLeftSound } from './playerLeftSound.ts';
import { useEveryTouch } from './useEveryTouch.ts';

/** The touches in the lobby are the last ones before a match: they must make its sounds possible. */
export function useRoomAudio(gameSlug = '') {
  useEffect(() => {
    void preloadClickSound();
    void preloadPlayerLeftSound();
  }, []);
  useEveryTouch(() => {
    unlockAudio();
    void unlockClickSound();
    findGame(gameSlug)?.unlockAudio?.();
  });
}
