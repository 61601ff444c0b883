/*
 * Checks how typed phone numbers are normalised, which message a refused one gets and how a number
 * is masked.
 */
import { expect, test } from 'vitest';
import { findPhone, maskPhone, readPhone } from './phone.ts';

// Without a plus or 00, only Iranian mobile numbers are read, so the landline gives null. With a
// plus, at least eight digits are needed, and +1234567 has seven.
test.each([
  ['09123456789', '+989123456789'],
  ['۰۹۱۲ ۳۴۵ ۶۷۸۹', '+989123456789'],
  ['٠٩١٢-٣٤٥-٦٧٨٩', '+989123456789'],
  ['9123456789', '+989123456789'],
  ['989123456789', '+989123456789'],
  ['+98 (912) 345 67 89', '+989123456789'],
  ['0098 912 345 6789', '+989123456789'],
  ['+98 0912 345 6789', '+989123456789'],
  ['\u202a+98 912 345 6789\u202c', '+989123456789'],
  ['+49 151 23456789', '+4915123456789'],
  ['02112345678', null],
  ['912345678', null],
  ['+0123456789', null],
  ['+1234567', null],
  ['0912345678a', null],
  ['', null],
])('%s is read as %s', (typed, phone) => {
  expect(findPhone(typed)).toBe(phone);
});

// Digits and separators alone get the message about an international number. The length is checked
// before the form, so 33 zeros are too long.
test.each([
  ['  ', 'Phone number is required'],
  ['12345', 'Phone number must be a valid international number'],
  ['not a phone', 'Phone number is invalid'],
  ['0'.repeat(33), 'Phone number is too long'],
])('%j is refused: %s', (typed, message) => {
  expect(() => readPhone(typed)).toThrow(message);
});

test('a masked phone hides the middle', () => {
  expect(maskPhone('+989123456789')).toBe('+98 912 *** 6789');
});
