import { useEffect } from 'react';
import { unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { primeFootballAudio } from '#runtime/media/footballMedia.ts';
import { clickSoundUrl, preloadClickSound } from '#ui/clickSound.ts';
import { preloadPlayerLeftSound } from '../match/playerLeftSound.ts';

/** Games that play their sounds in a way of their own. */
const gameUnlocks: Partial<Record<string, () => void>> = { football: primeFootballAudio };

/** The lobby's touches are the last ones before a match: they must make its sounds possible. */
export function useLobbyAudio(gameSlug = '') {
  useEffect(() => {
    const unlock = () => {
      void unlockGameAudioPlayback(clickSoundUrl);
      gameUnlocks[gameSlug]?.();
    };
    void preloadClickSound();
    void preloadPlayerLeftSound();
    window.addEventListener('touchstart', unlock, { capture: true, passive: true });
    window.addEventListener('pointerdown', unlock, { capture: true });
    return () => {
      window.removeEventListener('touchstart', unlock, { capture: true });
      window.removeEventListener('pointerdown', unlock, { capture: true });
    };
  }, [gameSlug]);
}
