import { settingsStore } from '../settings/store.ts';

/** Volume factor of other sounds while the user talks: the microphone would pick them up. */
export const TALK_DUCK_FACTOR = 0.05;

let duckingFactor = 1;
const listeners = new Set<() => void>();

/** 0 to 1, like the music's; multiply every playback volume by it. */
export const getEffectiveSoundVolume = () => (settingsStore.getState().soundVolume / 100) * duckingFactor;

export const getEffectiveMusicVolume = () => (settingsStore.getState().musicVolume / 100) * duckingFactor;

export function setTalkDucking(on: boolean) {
  const factor = on ? TALK_DUCK_FACTOR : 1;
  if (factor === duckingFactor) return;
  duckingFactor = factor;
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch (error) {
      // The other listeners must still be called.
      console.warn('[audio] a volume listener failed', error);
    }
  }
}

export function subscribeVolumeDucking(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}
