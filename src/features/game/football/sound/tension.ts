import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import type { SoundHandle } from '#media/soundPlayback.ts';
import { soundUrl } from './cues.ts';
import { fadeSoundHandle, setSoundVolume, startFadingSound, stopSound, volumeOf } from './fades.ts';

let swell: SoundHandle | null = null;
/** The highest value since the shot began, 0 to 1. */
let peak = 0;
let isLocked = false;

const level = () => 0.85 * getEffectiveSoundVolume() * peak;

function endTension() {
  if (swell) stopSound(swell);
  swell = null;
  peak = 0;
}

export function resetTension() {
  endTension();
  isLocked = false;
}

/** No more tension in this shot. */
export function lockTension() {
  endTension();
  isLocked = true;
}

/** The crowd holds its breath. Within a shot the sound only grows. */
export function raiseTension(amount: number) {
  if (isLocked || amount <= 0.04) return;
  peak = Math.max(peak, amount);
  const target = level();
  if (!swell) {
    const started = startFadingSound(soundUrl('tension'), Math.min(target, 0.25 * getEffectiveSoundVolume()));
    if (!started) return;
    swell = started;
    started.onEnded(() => {
      if (swell === started) swell = null;
    });
  }
  if (target > volumeOf(swell) + 0.01) setSoundVolume(swell, target);
}

export function easeTension() {
  const leaving = swell;
  swell = null;
  if (leaving) fadeSoundHandle(leaving, 0, 350, () => leaving.stop());
}

/** After the user has begun or stopped talking. */
export function levelTension() {
  if (swell) setSoundVolume(swell, level());
}

export const isTensionLocked = () => isLocked;
