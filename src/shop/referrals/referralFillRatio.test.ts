/*
 * Checks the ratio at, between and beyond the steps, and with no steps.
 */
import { expect, it } from 'vitest';
import { referralFillRatio } from './referralFillRatio.ts';

// For 9, three steps are full and 4/5 of the last: 3.8 / 4 = 0.95.
it.each([
  [0, [1, 3, 5, 10], 0],
  [1, [1, 3, 5, 10], 0.25],
  [2, [1, 3, 5, 10], 0.375],
  [3, [1, 3, 5, 10], 0.5],
  [9, [1, 3, 5, 10], 0.95],
  [10, [1, 3, 5, 10], 1],
  [40, [1, 3, 5, 10], 1],
  [-1, [1], 0],
  [4, [], 0],
])('%i invited players of the steps %j fill %f of the track', (invitedCount, thresholds, filled) => {
  expect(referralFillRatio(invitedCount, thresholds)).toBeCloseTo(filled);
});
