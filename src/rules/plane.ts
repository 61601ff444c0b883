export function clamp(value: number, low: number, high: number): number {
  return Math.min(high, Math.max(low, value));
}

/**
 * Length of a vector. Unlike `Math.hypot`, `Math.sqrt` is exact in every engine, so that a replayed shot ends in the
 * same way; it is also several times faster.
 */
export function vectorLength(x: number, y: number): number {
  return Math.sqrt(x * x + y * y);
}
