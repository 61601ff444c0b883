/*
 * Checks the date texts and the future test against a fixed clock, with attention to midnight and
 * to invalid input.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  formatChatDayLabel,
  formatFaDateTime,
  formatTehranDate,
  formatTehranTime,
  isTimeInFuture,
} from './dates.ts';

/**
 * Months count from 0, so this is 1 June. At one minute past midnight, a message only two minutes
 * old already belongs to yesterday.
 */
const justAfterMidnight = new Date(2025, 5, 1, 0, 1);

beforeEach(() => {
  vi.useFakeTimers({ now: justAfterMidnight });
});
afterEach(() => {
  vi.useRealTimers();
});

// Just the current and the previous day get a word; a day ahead is written out like an older one.
test.each([
  [new Date(2025, 5, 1, 0, 0), 'امروز'],
  [new Date(2025, 4, 31, 23, 59), 'دیروز'],
  [new Date(2025, 4, 30, 23, 59), '\u200f9 خرداد 1404'],
  [new Date(2025, 5, 2, 12, 0), '\u200f12 خرداد 1404'],
])('the chat day of %s', (date, label) => {
  expect(formatChatDayLabel(date)).toBe(label);
});

// Tehran is 3.5 hours ahead of UTC, so 20:35 becomes 00:05 and not 24:05.
test('Tehran dates and times have fixed widths, also at midnight', () => {
  expect(formatTehranDate('2025-03-24T12:00:00Z')).toBe('1404/01/04');
  expect(formatTehranTime('2025-03-24T20:35:00Z')).toBe('00:05');
});

test('an invalid time gives an empty text and never lies in the future', () => {
  expect(formatFaDateTime('soon')).toBe('');
  expect(isTimeInFuture('soon')).toBe(false);
  expect(isTimeInFuture(null)).toBe(false);
  expect(isTimeInFuture(new Date(justAfterMidnight.getTime() + 1).toISOString())).toBe(true);
});
