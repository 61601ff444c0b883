/*
 * The helpers run while the table is built, so the test body merely compares two finished strings,
 * and each row is named after its result.
 */
import { expect, test } from 'vitest';
import { maskDateInput, maskTimeInput, normalizeDigits } from './typedInput.ts';

test.each([
  [normalizeDigits('۰۹۱۲ ٣٤٥ ab'), '0912 345 ab'],
  [maskDateInput('۱۴۰۴۰۳۰۹'), '1404/03/09'],
  [maskDateInput('1404/0'), '1404/0'],
  [maskDateInput('14x0'), '140'],
  [maskDateInput('140403099'), '1404/03/09'],
  [maskTimeInput('٠٧٠٥'), '07:05'],
  [maskTimeInput('07:'), '07'],
  [maskTimeInput('123456'), '12:34'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
