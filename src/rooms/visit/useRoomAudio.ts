import { useEffect } from 'react';
import { unlockAudio } from '#core/voice/controls.ts';
import { findGame } from '#features/game/games.ts';
import { preloadClickSound, unlockClickSound } from '#ui/buttons/clickSound.ts';
import { preloadPlayerLeftSound } from './playerLeftSound.ts';
import { useUnlockOnTouch } from './useUnlockOnTouch.ts';

/** Unlocks a game's sounds by touches in the lobby, which are the last ones before a match. */
export function useRoomAudio(gameSlug = '') {
  useEffect(() => {
    void preloadClickSound();
    void preloadPlayerLeftSound();
  }, []);
  useUnlockOnTouch(() => {
    unlockAudio();
    void unlockClickSound();
    findGame(gameSlug)?.unlockAudio?.();
  });
}
