/*
 * Pins the level curve at its edges and for input out of range, then checks that neighbouring
 * levels meet.
 */
import { expect, test } from 'vitest';
import { getXpLevelInfo, xpLevelCapacity, xpLevelStart } from './experience.ts';

// 960 is 80 + 320 + 560, so it is the first point of level 4.
test.each([
  [-5, 1, '0/80'],
  [0, 1, '0/80'],
  [79, 1, '79/80'],
  [80, 2, '0/320'],
  [400, 3, '0/560'],
  [500, 3, '100/560'],
  [960, 4, '0/800'],
  [1760, 5, '0/1040'],
  [Number.NaN, 1, '0/80'],
  [Number.POSITIVE_INFINITY, 1, '0/80'],
])('%d experience points are level %d at %s', (xp, level, progressText) => {
  expect(getXpLevelInfo(xp)).toMatchObject({ level, progressText });
});

test('levels join without a gap', () => {
  for (let level = 1; level < 60; level += 1) {
    expect(xpLevelStart(level) + xpLevelCapacity(level)).toBe(xpLevelStart(level + 1));
  }
});
