/*
 * Runs one ticking sound that starts at most once for consecutive calls with the same turn and is
 * faded out or cut off on demand.
 */
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import type { SoundHandle } from '#media/soundPlayback.ts';
import { footballSoundGains, soundUrl } from './cues.ts';
import { fadeSoundHandle, startFadingSound, stopSound } from './fades.ts';

let ticking: SoundHandle | null = null;
/** The turn in which it was started last: it ticks once a turn. */
let startedTurn: string | null = null;

export function startTurnClock(turn: string) {
  if (turn === startedTurn) return;
  const clock = startFadingSound(soundUrl('clock'), getEffectiveSoundVolume() * footballSoundGains.clock);
  if (!clock) return;
  // Set after the sound has started, so that a failed start is tried again at the next call.
  startedTurn = turn;
  ticking = clock;
  clock.onEnded(() => {
    // An older clock may end after a newer one has begun.
    if (ticking === clock) ticking = null;
  });
}

export function stopTurnClock(durationMs = 500) {
  const clock = ticking;
  if (!clock) return;
  ticking = null;
  if (durationMs > 0) fadeSoundHandle(clock, 0, durationMs, () => clock.stop());
  else stopSound(clock);
}

export function resetTurnClock() {
  stopTurnClock(0);
  startedTurn = null;
}
