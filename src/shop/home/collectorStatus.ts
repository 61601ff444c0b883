/*
 * Counts both miners down locally and derives the collect flags from the clamped seconds, so 1
 * second left becomes 0 and collectable.
 */
import type { CollectorStatus } from '#rules/records/progression.ts';

/** Extrapolates the status by some seconds on this device. */
export function tickCollectorStatus(status: CollectorStatus, seconds = 1): CollectorStatus {
  // A missing value counts as 0.
  const gemSecondsLeft = Math.max(0, (status.gemSecondsLeft || 0) - seconds);
  const xpSecondsLeft = Math.max(0, (status.xpSecondsLeft || 0) - seconds);
  return {
    ...status,
    gemSecondsLeft,
    xpSecondsLeft,
    canCollectGem: gemSecondsLeft === 0,
    canCollectXp: xpSecondsLeft === 0,
  };
}
