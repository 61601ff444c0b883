import { useEffect, useEffectEvent } from 'react';

const gestures = ['touchstart', 'pointerdown', 'click'];

/** Browsers allow sound only after a user gesture, and phones sometimes withdraw the permission. */
export function useUnlockOnTouch(unlockAudio: () => void) {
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
