/*
 * Checks how pointer positions, keys and steps become percentages in both writing directions, and
 * that results stay between 0 and 100.
 */
import { expect, test } from 'vitest';
import { percentAfterKey, percentAt, stepPercent } from './sliderValue.ts';

const track = { left: 100, right: 300, width: 200 };

// At 250 from the left, (250 - 100) / 200 gives 75. At -50 from the right, 350 / 200 would be 175
// and is cut to 100.
test.each([
  [300, 'rtl', 0],
  [100, 'rtl', 100],
  [100, 'ltr', 0],
  [250, 'ltr', 75],
  [-50, 'ltr', 0],
  [-50, 'rtl', 100],
] as const)('a finger at %d of a track written %s', (x, direction, percent) => {
  expect(percentAt(x, track, direction)).toBe(percent);
});

test('a track that is not shown gives no value', () => {
  expect(percentAt(10, { left: 0, right: 0, width: 0 }, 'rtl')).toBeNull();
});

test.each([
  ['ArrowLeft', 'rtl', 55],
  ['ArrowLeft', 'ltr', 45],
  ['ArrowUp', 'rtl', 55],
  ['ArrowDown', 'rtl', 45],
  ['Home', 'rtl', 0],
  ['End', 'ltr', 100],
  ['Tab', 'rtl', null],
] as const)('%s in %s turns 50 into %s', (key, direction, percent) => {
  expect(percentAfterKey(key, 50, direction)).toBe(percent);
});

// 98 + 5 and 3 - 5 would leave the range.
test('steps stop at the ends', () => {
  expect([stepPercent(98, 1), stepPercent(3, -1)]).toEqual([100, 0]);
});
