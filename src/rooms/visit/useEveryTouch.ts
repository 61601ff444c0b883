import { useEffect, useEffectEvent } from 'react';

const gestures = ['touchstart', 'pointerdown', 'click'];

/** Browsers let a page play sounds only after a touch, and phones forget the permission now and then. */
export function useEveryTouch(unlockAudio: () => void) {
  const unlock = useEffectEvent(unlockAudio);
  useEffect(() => {
    const end = new AbortController();
    for (const gesture of gestures) {
      window.addEventListener(gesture, () => unlock(), {
        capture: true,
        passive: true,
        signal: end.signal,
      });
    }
    return () => end.abort();
  }, []);
}
