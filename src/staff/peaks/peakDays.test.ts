/*
 * Checks the order and peaks of the days, the wording of counts and hours, and how a selection is
 * matched to the listed days.
 */
import { expect, test } from 'vitest';
import {
  describePeakCount,
  hourPointsOf,
  type PeakSelection,
  peakDaysOf,
  resolveSelection,
} from './peakDays.ts';

/**
 * Fills up to 24 hours with null. A given 0 survives, because ?? replaces only null and undefined.
 */
const hours = (...known: (number | null)[]) => Array.from({ length: 24 }, (_, hour) => known[hour] ?? null);
/**
 * The report lists the newest day first, so the expected order below proves the reversal.
 */
const days = peakDaysOf({
  measuredAt: '2026-01-03T10:00:00Z',
  days: [
    { day: '2026-01-03', hourlyPeaks: hours() },
    { day: '2026-01-02', hourlyPeaks: hours(0, 1200, 3) },
  ],
});

test('days run from the oldest to the newest with their peaks', () => {
  expect(days.map(({ count, day }) => [day, count])).toEqual([
    ['2026-01-02', 1200],
    ['2026-01-03', null],
  ]);
  expect([1200, 0, null].map(describePeakCount)).toEqual([
    '۱٬۲۰۰ کاربر آنلاین هم‌زمان',
    '۰ کاربر آنلاین هم‌زمان',
    'داده‌ای ثبت نشده',
  ]);
  expect(days[0] && hourPointsOf(days[0])[23]?.label).toBe('از ۲۳:۰۰ تا ۲۴:۰۰');
});

// A listed day keeps its hour, a null hour becomes -1, and a day not in the list falls back to the
// latest one without its hour.
test.each<[PeakSelection | null, string, number]>([
  [null, '2026-01-03', -1],
  [{ day: '2026-01-02', hour: 5 }, '2026-01-02', 5],
  [{ day: '2026-01-02', hour: null }, '2026-01-02', -1],
  [{ day: '2025-12-01', hour: 5 }, '2026-01-03', -1],
])('the selection %j shows %s and hour %i', (selection, day, hour) => {
  expect(resolveSelection(days, selection)).toMatchObject({ day: { day }, hour });
});
