/*
 * Checks the functions that turn typed settings into values to send, both what they accept and the
 * exact reason they give for refusing. The length cases sit on both sides of a limit, such as 500
 * and 501 characters.
 */
import { expect, test } from 'vitest';
import { withoutJoiners } from '#core/messages/joiners.ts';
import { maintenanceMessage } from '#rules/administrativeDefaults.ts';
import { readAnnouncement, readClosure, readRelease } from './checkSettings.ts';
import { readDailyLimit } from './dailyLimitDraft.ts';

const long = (length: number) => 'x'.repeat(length);
/**
 * Joined with "\r\n" so that the splitting of Windows line breaks is tried as well.
 */
const lines = (count: number, text = 'x') => Array(count).fill(text).join('\r\n');

// The release case has 40 padded items followed by blank lines. It passes only if the blank lines
// are dropped before the items are counted.
test('accepts what staff type, without the blanks around it', () => {
  expect(readClosure(true, '  ')).toEqual({ enabled: true, message: maintenanceMessage });
  expect(readClosure(true, ` ${long(500)} `)).toEqual({ enabled: true, message: long(500) });
  expect(readAnnouncement(false, ' ')).toEqual({ enabled: false, message: '' });
  expect(readRelease(' 2.1.0 ', `${lines(40, ' x ')}\n\n  \n`, true)).toEqual({
    version: '2.1.0',
    changelog: Array(40).fill('x'),
    softUpdateEnabled: true,
  });
});

// Some inputs break two rules at once and so fix the order of the checks: a blank version with 41
// items is reported as a missing version, not as too many items.
test.each([
  [readClosure(true, long(501)), 'پیام نباید بیشتر از ۵۰۰ کاراکتر باشد'],
  [readAnnouncement(true, long(501)), 'پیام نباید بیشتر از 500 کاراکتر باشد'],
  [readAnnouncement(true, ' '), 'برای فعالسازی اطلاعرسانی باید پیام وارد شود'],
  [readRelease('  ', lines(41), true), 'نسخه فعلی را وارد کنید'],
  [readRelease(long(33), lines(41), true), 'نسخه نباید بیشتر از 32 کاراکتر باشد'],
  [readRelease('2', lines(41), true), 'حداکثر 40 مورد برای تغییرات مجاز است'],
  [readRelease('2', long(201), true), 'هر مورد تغییرات نباید بیشتر از 200 کاراکتر باشد'],
])('refuses with a reason: %s', (refusal, reason) => {
  // The reasons above are written without the invisible joiners of the real messages, so these are
  // removed before comparing. An accepted value yields false here and fails the test.
  expect(typeof refusal === 'string' && withoutJoiners(refusal)).toBe(reason);
});

// Blank text must give null although `Number('  ')` is 0; otherwise clearing the field would stop
// free games.
test.each([
  ['0', 0],
  [' 100000 ', 100_000],
  ['100001', null],
  ['-1', null],
  ['2.5', null],
  ['  ', null],
  ['ده', null],
])('reads "%s" games a day as %s', (text, limit) => {
  expect(readDailyLimit(text)).toBe(limit);
});
