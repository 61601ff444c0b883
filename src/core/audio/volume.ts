import { settingsStore } from '../settings/store.ts';

/** While the user talks, everything else nearly falls silent, or the others would hear it too. */
export const TALK_DUCK_FACTOR = 0.05;

let duckingFactor = 1;
const listeners = new Set<() => void>();

/** From 0 to 1, as for the music; every sound and music is played at these. */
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
      // The others must still fall silent.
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
