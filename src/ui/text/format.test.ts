/*
 * Checks the text formatters with a table of pairs: the text a call returned and the exact string
 * expected. The calls run while the table is built, so a formatter that throws stops the whole
 * file from loading instead of failing one row. Many rows hold edge cases: negative or NaN
 * numbers, rounding, blank or unknown sign-in fields.
 */
import { expect, test } from 'vitest';
import {
  formatByteProgress,
  formatByteSize,
  formatLastLoginSource,
  formatMediaClock,
  formatNumber,
} from './format.ts';

const mebibyte = 1024 ** 2;

test.each([
  [formatNumber(1234567.1234), '1,234,567.123'],
  [formatByteSize(1536), '1.5 کیلوبایت'],
  [formatByteSize(-1), '0 بایت'],
  [formatByteSize(Number.NaN), '0 بایت'],
  [formatByteSize(250.4 * mebibyte), '250 مگابایت'],
  [formatByteProgress(500, 800), '500 بایت از 800 بایت'],
  [formatByteProgress(0, mebibyte), '0 از 1 مگابایت'],
  [formatByteProgress(150 * mebibyte, 300 * mebibyte), '150 از 300 مگابایت'],
  [formatMediaClock(7.9), '0:07'],
  [formatMediaClock(4503), '75:03'],
  [formatMediaClock(-3), '0:00'],
  [formatMediaClock(Number.NaN), '0:00'],
  [
    formatLastLoginSource({ lastLoginAppVersion: ' 2.0.16 ', lastLoginAppSource: 'myket' }),
    'نسخه 2.0.16 از مایکت',
  ],
  [formatLastLoginSource({ lastLoginAppVersion: '2.0.16' }), 'نسخه 2.0.16'],
  [formatLastLoginSource({ lastLoginAppSource: 'elsewhere' }), 'elsewhere'],
  [formatLastLoginSource({ lastLoginAppVersion: ' ' }), 'هنوز ثبت نشده'],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
