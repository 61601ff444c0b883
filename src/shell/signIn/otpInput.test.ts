/*
 * Checks how a wait is read from a server's answer and how typed text is reduced to digits.
 */
import { expect, it } from 'vitest';
import { normalizeOtpDigits, parseRetryAfterSeconds } from './otpInput.ts';

// A stated wait wins over the text unless it is 0; Persian digits in the text give no wait.
it.each([
  ['Too many codes. Try again in 42 seconds.', null, 42],
  ['try again in 1second', null, 1],
  ['لطفاً در ۳۰ ثانیه', null, null],
  ['دوباره در 30 ثانیه تلاش کنید', null, 30],
  ['Try again in 42 seconds', 7, 7],
  ['Try again in 42 seconds', 0, 42],
  ['Invalid OTP code', null, null],
])('the wait in %j with %j is %j', (text, retryAfter, seconds) => {
  expect(parseRetryAfterSeconds(text, retryAfter)).toBe(seconds);
});

it('keeps the digits of every keyboard and nothing else', () => {
  expect(normalizeOtpDigits('کد: ۱۲۳-٤٥٦ 7')).toBe('1234567');
});
