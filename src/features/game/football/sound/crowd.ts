/*
 * Keeps a looping crowd sound (the bed) running and plays single chants over it at random
 * intervals. All state is in module variables: one wish, `isWanted`, and a handle and a timer each
 * for bed and chant. Starting sets the wish, fades the bed in and schedules a chant, and each
 * chant that ends schedules the next. Stopping clears the wish, while muting keeps it so that
 * resuming can bring the crowd back.
 */
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { audibleVolume, type SoundHandle } from '#media/soundPlayback.ts';
import { soundUrl } from './cues.ts';
import { fadeSoundHandle, setSoundVolume, startFadingSound, stopSound, volumeOf } from './fades.ts';

/** Milliseconds. */
const fadeInMs = 500;
const fadeOutMs = 1000;
const firstChantMs = [4000, 15_000] as const;
const nextChantMs = [8000, 15_000] as const;
const returnChantMs = [1500, 4000] as const;
/** While the user has turned the sound off. */
const retryMs = 1000;

const bedLevel = () => 0.35 * getEffectiveSoundVolume();
const chantLevel = () => 0.55 * getEffectiveSoundVolume();

let bed: SoundHandle | null = null;
let bedTimer: ReturnType<typeof setTimeout> | undefined;
/**
 * Stays true while the crowd is muted or the bed cannot start yet.
 */
let isWanted = false;
let chant: SoundHandle | null = null;
let chantTimer: ReturnType<typeof setTimeout> | undefined;

function fadeBed(durationMs: number) {
  const level = bedLevel();
  // Started just above silence, which is never played.
  bed ??= level > audibleVolume ? startFadingSound(soundUrl('crowd'), 2 * audibleVolume, true) : null;
  if (bed && volumeOf(bed) !== level) fadeSoundHandle(bed, level, durationMs);
  clearTimeout(bedTimer);
  // Without a bed, tries again until the level is audible.
  if (!bed) bedTimer = setTimeout(startCrowd, retryMs);
}

function scheduleChant([shortest, longest]: readonly [number, number]) {
  clearTimeout(chantTimer);
  if (!isWanted || document.hidden) return;
  // With `firstChantMs`, a random value of 0.5 gives 4000 + 0.5 * 11000 = 9500 ms.
  chantTimer = setTimeout(playChant, shortest + Math.random() * (longest - shortest));
}

function playChant() {
  const started = startFadingSound(soundUrl('chant'), chantLevel());
  chant = started;
  if (!started) return scheduleChant(nextChantMs);
  started.onEnded(() => {
    // A chant that was stopped or replaced must not schedule another.
    if (chant !== started) return;
    chant = null;
    scheduleChant(nextChantMs);
  });
}

function stopChants() {
  clearTimeout(chantTimer);
  if (chant) stopSound(chant);
  chant = null;
}

/** The murmur of the stadium, with a chant now and then. Call it again to follow the user's volume. */
export function startCrowd() {
  // Later calls only adjust the bed; rescheduling would put off the waiting chant each time.
  const isNew = !isWanted;
  isWanted = true;
  if (document.hidden) return;
  fadeBed(fadeInMs);
  if (isNew) scheduleChant(firstChantMs);
}

export function stopCrowd(durationMs = fadeOutMs) {
  isWanted = false;
  clearTimeout(bedTimer);
  stopChants();
  const leaving = bed;
  if (!leaving) return;
  // Cleared before the fade, so that a start during it gets a new bed instead of the one about to
  // stop.
  bed = null;
  if (durationMs > 0) fadeSoundHandle(leaving, 0, durationMs, () => leaving.stop());
  else stopSound(leaving);
}

/** Until `resumeCrowd`. */
export function muteCrowd() {
  // `stopCrowd` clears the wish, which `resumeCrowd` needs.
  const wasWanted = isWanted;
  stopCrowd();
  isWanted = wasWanted;
}

export function resumeCrowd() {
  if (!isWanted) return;
  fadeBed(fadeInMs);
  scheduleChant(returnChantMs);
}

/** After the user has begun or stopped talking. */
export function levelCrowd() {
  if (bed && isWanted) fadeSoundHandle(bed, bedLevel(), 120);
  if (chant) setSoundVolume(chant, chantLevel());
}
