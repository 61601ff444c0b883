/*
 * Checks `readWholeNumber` with Persian and Arabic digits, outer spaces, the largest safe integer
 * and texts it must refuse.
 */
import { expect, test } from 'vitest';
import { readWholeNumber } from './wholeNumber.ts';

test.each([
  ['۳', 3],
  [' ٢٠ ', 20],
  ['9007199254740991', 9007199254740991],
  ['9007199254740992', null],
  ['0', null],
  ['-3', null],
  ['2.5', null],
  ['', null],
])('"%s" is read as %s', (text, number) => {
  expect(readWholeNumber(text)).toBe(number);
});
