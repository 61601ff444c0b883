import { playCachedGameAudio } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

export const arenaFootstepSounds: readonly string[] = [
  gameMediaUrl('src/features/game/arena-3d/download/audio/footstep-01.wav'),
  gameMediaUrl('src/features/game/arena-3d/download/audio/footstep-02.wav'),
  gameMediaUrl('src/features/game/arena-3d/download/audio/footstep-03.wav'),
];

/** When a foot lands in the walking clip, as parts of its length. */
const landings = [1 / 32, 17 / 32];
/** Steps further away than this are silent. */
const hearingDistance = 9;

/** Whether a foot landed while the clip went from one time to another; the clip may have started again between them. */
export function crossedStepPhase(previous: number, current: number, length: number): boolean {
  return landings.some((part) => {
    const landing = part * length;
    return current < previous
      ? landing > previous || landing <= current
      : previous < landing && landing <= current;
  });
}

/** Plays another step than the last one; returns its index, or `last` if it was inaudible. */
export function playFootstep(distance: number, last: number): number {
  const volume = getEffectiveSoundVolume() * 0.85 * Math.max(0, 1 - distance / hearingDistance) ** 2;
  if (volume <= 0.001 || document.hidden) return last;
  const count = arenaFootstepSounds.length;
  const index =
    last < 0
      ? Math.floor(Math.random() * count)
      : (last + 1 + Math.floor(Math.random() * (count - 1))) % count;
  const sound = arenaFootstepSounds[index];
  if (sound) playCachedGameAudio(sound, volume);
  return index;
}
