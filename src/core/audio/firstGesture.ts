import { enableBackgroundMusic, unlockBackgroundMusic } from './backgroundMusic.ts';
import { ensureGameAudioContext } from './gameAudio.ts';

/** Phones accept the end of a touch as a user gesture, other devices its beginning. */
const gestures = ['touchstart', 'pointerdown', 'touchend', 'click', 'keydown'] as const;
const listening = { capture: true, passive: true };

let isInstalled = false;

/** Resumes the app's audio at each gesture until the browser allows playback. */
export function installFirstGestureAudioUnlock(): () => void {
  if (isInstalled || !globalThis.window) return () => {};
  isInstalled = true;
  let context: AudioContext | null = null;
  const remove = () => {
    for (const gesture of gestures) window.removeEventListener(gesture, unlock, listening);
    context?.removeEventListener('statechange', finish);
    isInstalled = false;
  };
  const finish = () => {
    if (context && context.state !== 'running') return;
    remove();
    enableBackgroundMusic();
  };
  const unlock = () => {
    if (!context) {
      context = ensureGameAudioContext();
      context?.addEventListener('statechange', finish);
    }
    unlockBackgroundMusic();
    finish();
  };
  for (const gesture of gestures) window.addEventListener(gesture, unlock, listening);
  return remove;
}
