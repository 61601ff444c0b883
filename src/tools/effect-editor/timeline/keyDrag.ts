import { frameHasValues } from '#board-kit/effects/editKeys.ts';
import type { EffectKeyframe } from '#board-kit/effects/effectDocument.ts';

/** Limits a key's new time to the space between the neighbouring keys. */
export function clampKeyTime(
  frames: readonly EffectKeyframe[],
  durationMs: number,
  from: number,
  wanted: number,
): number {
  const keyed = frames.filter(frameHasValues);
  const before = keyed.filter(({ ms }) => ms < from).at(-1);
  const after = keyed.find(({ ms }) => ms > from);
  return Math.min(after ? after.ms - 1 : durationMs, Math.max(before ? before.ms + 1 : 0, wanted));
}
