export function clamp(value: number, low: number, high: number): number {
  return Math.min(high, Math.max(low, value));
}

/**
 * Length of a vector. Unlike the built-in `hypot`, square roots are exact to the last digit in every engine, so
 * that a shot replayed elsewhere ends alike; they are also several times faster.
 */
export function vectorLength(x: number, y: number): number {
  return Math.sqrt(x * x + y * y);
}
