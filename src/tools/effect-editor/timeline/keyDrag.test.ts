/*
 * Checks that a dragged key stops 1 ms short of its neighbours or at the ends of the effect.
 */
import { expect, test } from 'vitest';
import { clampKeyTime } from './keyDrag.ts';

/**
 * The outer frames have no values, so they limit nothing: 50 may reach 0, and 150 may reach 400.
 */
const frames = [{ ms: 0 }, { ms: 50, x: 1 }, { ms: 100, x: 2 }, { ms: 150, x: 3 }, { ms: 200 }];

test.each([
  [100, 0, 51],
  [100, 300, 149],
  [100, 120, 120],
  [50, -20, 0],
  [150, 900, 400],
])('a key at %i that is dragged to %i ends at %i', (from, wanted, result) => {
  expect(clampKeyTime(frames, 400, from, wanted)).toBe(result);
});
