/*
 * Covers the dash, the clock form just below one day and the form with days.
 */
import { expect, test } from 'vitest';
import { formatRemainingTime } from './remainingTime.ts';

test.each([
  [0, '-'],
  [-5, '-'],
  [Number.NaN, '-'],
  [3725, '01:02:05'],
  [86_399, '23:59:59'],
  [90_000, '1 روز 1 ساعت'],
])('%s seconds are shown as %s', (seconds, text) => {
  expect(formatRemainingTime(seconds)).toBe(text);
});
