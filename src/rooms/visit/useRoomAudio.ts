import { useEffect } from 'react';
import { unlockAudio } from '#core/voice/controls.ts';
import { primeFootballAudio } from '#runtime/media/footballMedia.ts';
import { preloadClickSound, unlockClickSound } from '#ui/buttons/clickSound.ts';
import { preloadPlayerLeftSound } from './playerLeftSound.ts';
import { useEveryTouch } from './useEveryTouch.ts';

/** Games that play their sounds in a way of their own. */
const gameUnlocks: Partial<Record<string, () => void>> = { football: primeFootballAudio };

/** The touches in the lobby are the last ones before a match: they must make its sounds possible. */
export function useRoomAudio(gameSlug = '') {
  useEffect(() => {
    void preloadClickSound();
    void preloadPlayerLeftSound();
  }, []);
  useEveryTouch(() => {
    unlockAudio();
    void unlockClickSound();
    gameUnlocks[gameSlug]?.();
  });
}
