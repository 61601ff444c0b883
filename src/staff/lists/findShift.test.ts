/*
 * Checks `findShift` with one-letter keys, where c, d and e were in sight from place 2 on.
 */
import { expect, test } from 'vitest';
import { findShift } from './findShift.ts';

// In the second case c, d and e shift by 1, -3 and 0; the median is 0.
test.each([
  ['two rows came in above', 'abxycdefgh', 2],
  ['a row in sight went to the top', 'dabcefgh', 0],
  ['the row above was deleted', 'acdefgh', -1],
  ['all rows in sight are gone', 'ab', 0],
])('%s', (_case, keys, shift) => {
  expect(findShift(['c', 'd', 'e'], 2, [...keys])).toBe(shift);
});
