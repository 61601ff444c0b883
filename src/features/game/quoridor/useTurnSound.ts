import { useEffect, useRef } from 'react';
import { playQuoridorSound } from './sounds.ts';

/** Waits until the opponent's wall has been placed. */
const turnSoundDelayMs = 420;

/** Plays a sound once a turn, as soon as the viewer may play. */
export function useTurnSound(isMyTurn: boolean, isRunning: boolean) {
  const hasRung = useRef(false);

  useEffect(() => {
    if (!isMyTurn) hasRung.current = false;
    if (!isMyTurn || !isRunning || hasRung.current) return;
    const timer = setTimeout(() => {
      hasRung.current = true;
      playQuoridorSound('yourTurn');
    }, turnSoundDelayMs);
    return () => clearTimeout(timer);
  }, [isMyTurn, isRunning]);
}
