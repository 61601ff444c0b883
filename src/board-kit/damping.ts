import { turnBetween } from './realtime/snapshotBuffer.ts';

/** Approaches the target exponentially, independent of the frame rate. */
export const damp = (current: number, target: number, rate: number, seconds: number) =>
  current + (target - current) * (1 - Math.exp(-rate * seconds));

/** Like `damp`, for an angle in radians: takes the shorter way round. */
export const dampAngle = (current: number, target: number, rate: number, seconds: number) =>
  current + turnBetween(current, target) * (1 - Math.exp(-rate * seconds));
