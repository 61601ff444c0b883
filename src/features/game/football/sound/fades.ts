import type { SoundHandle } from '#media/soundPlayback.ts';
import { playFootballSound } from '../media.ts';

interface Fade {
  frame: number;
  /** Jumps to the end. */
  finish: () => void;
}

/** The last volume of each sound that can be faded. */
const volumes = new WeakMap<SoundHandle, number>();
const fades = new Map<SoundHandle, Fade>();

export const volumeOf = (sound: SoundHandle) => volumes.get(sound) ?? sound.element?.volume ?? 0;

/** Starts a sound whose volume changes while it plays. */
export function startFadingSound(url: string, volume: number, loop = false): SoundHandle | null {
  const sound = playFootballSound(url, volume, loop);
  if (sound) volumes.set(sound, volume);
  return sound;
}

function cancelFade(sound: SoundHandle) {
  const fade = fades.get(sound);
  if (fade) cancelAnimationFrame(fade.frame);
  fades.delete(sound);
}

export function setSoundVolume(sound: SoundHandle, volume: number) {
  cancelFade(sound);
  sound.setVolume(volume);
  volumes.set(sound, volume);
}

export function stopSound(sound: SoundHandle) {
  cancelFade(sound);
  sound.stop();
}

/** A new fade replaces the running one of the same sound. */
export function fadeSoundHandle(
  sound: SoundHandle,
  target: number,
  durationMs: number,
  onDone: () => void = () => {},
) {
  const from = volumeOf(sound);
  const startedAt = performance.now();
  const finish = () => {
    setSoundVolume(sound, target);
    onDone();
  };
  const step = () => {
    const part = (performance.now() - startedAt) / durationMs;
    if (!(part < 1)) return finish();
    setSoundVolume(sound, from + (target - from) * Math.max(0, part));
    fades.set(sound, { frame: requestAnimationFrame(step), finish });
  };
  cancelFade(sound);
  fades.set(sound, { frame: requestAnimationFrame(step), finish });
}

/** For a hidden page, which gets no animation frames. */
export function finishFades() {
  for (const { finish } of [...fades.values()]) finish();
}
