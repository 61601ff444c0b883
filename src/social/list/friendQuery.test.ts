/*
 * Runs the parser over a table of typed texts and the handle, phone number or null expected for
 * each.
 */
import { expect, it } from 'vitest';
import { parseFriendQuery } from './friendQuery.ts';

it.each([
  ['', null],
  ['سلام', null],
  ['@1234567', null],
  ['@12345678', { userId: '12345678' }],
  [' @۲۰۰۱ ۲۳۴۵ ۶۷۸۹', { userId: '200123456789' }],
  ['200123456789', { userId: '200123456789' }],
  ['2001 2345 6789', { userId: '200123456789' }],
  ['\u200e۰۹۱۲ ۳۴۵ ۶۷۸۹\u200f', { phone: '0912 345 6789' }],
  ['+98 912 345 6789', { phone: '+98 912 345 6789' }],
  ['9123456789', { phone: '9123456789' }],
  ['98-912-3456789', { phone: '98-912-3456789' }],
  ['12345678', { userId: '12345678' }],
  ['1234567890123456', { userId: '1234567890123456' }],
  ['12345', { phone: '12345' }],
])('"%s" means %o', (text, target) => {
  expect(parseFriendQuery(text)).toEqual(target);
});
