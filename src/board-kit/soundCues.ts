import { playCachedGameAudio } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { audibleVolume } from '#media/soundPlayback.ts';

export interface SoundCue {
  url: string;
  gain: number;
  /** Minimum time between two plays. */
  cooldownMs: number;
}

/** Returns the function that plays a game's sounds by name; `factor` changes the volume of one play. */
export function createCuePlayer<Name extends string>(cues: Readonly<Record<Name, SoundCue>>) {
  /** Time of the last play, from `performance.now()`. */
  const lastPlays = new Map<Name, number>();
  return (name: Name, factor = 1) => {
    const { cooldownMs, gain, url } = cues[name];
    const now = performance.now();
    const volume = getEffectiveSoundVolume() * gain * factor;
    if (volume <= audibleVolume || now - (lastPlays.get(name) ?? -Infinity) < cooldownMs) return;
    lastPlays.set(name, now);
    playCachedGameAudio(url, volume);
  };
}
