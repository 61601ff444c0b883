/*
 * Checks the layout of the presence track and the wording of an interval. Times are written with
 * Tehran's offset, so the expected clock labels can be read straight from the input.
 */
import { expect, test } from 'vitest';
import type { PresenceInterval } from '#rules/records/staffPeople.ts';
import { describePresenceInterval, layOutPresence } from './presenceTimeline.ts';

const day = '2025-12-25';
/** A time of that day in Tehran. */
const at = (time: string) => `${day}T${time}:00+03:30`;
/**
 * A null end stays null and stands for a visit that is still open.
 */
const visit = (from: string, to: string | null, endsAtMidnight = false): PresenceInterval => ({
  startedAt: at(from),
  endedAt: to && at(to),
  endsAtMidnight,
});
/**
 * Leaves the intervals out of the bars, so that a case lists only numbers and labels.
 */
const layOut = (intervals: PresenceInterval[], now: string) => {
  const { bars, firstLabel, lastLabel } = layOutPresence(intervals, day, Date.parse(now));
  return [bars.map(({ left, width }) => [left, width]), firstLabel, lastLabel];
};

// In the first case the track runs from 08:00 to 12:00, four hours: 10:00 lies at 2/4 and 09:00 at
// 1/4. Bars keep the order of the input.
test.each<[string, PresenceInterval[], string, unknown[]]>([
  [
    'closed visits fill the track from the first start to the last end',
    [visit('10:00', '12:00'), visit('08:00', '09:00')],
    at('20:00'),
    [
      [
        [0.5, 0.5],
        [0, 0.25],
      ],
      '۰۸:۰۰',
      '۱۲:۰۰',
    ],
  ],
  ['an open visit lasts until now', [visit('10:00', null)], at('11:00'), [[[0, 1]], '۱۰:۰۰', '۱۱:۰۰']],
  [
    'an open visit of an earlier day ends with that day',
    [visit('22:00', null)],
    '2025-12-27T00:00:00Z',
    [[[0, 1]], '۲۲:۰۰', '۲۴:۰۰'],
  ],
  ['a moment fills the track', [visit('10:00', '10:00')], at('11:00'), [[[0, 1]], '۱۰:۰۰', null]],
])('%s', (_name, intervals, now, expected) => {
  expect(layOut(intervals, now)).toEqual(expected);
});

// 20:30 UTC is midnight in Tehran, and the flag makes it read as the end of the day.
test.each([
  [visit('07:05', '09:00'), 'از ۰۷:۰۵ تا ۰۹:۰۰'],
  [visit('07:05', null), 'از ۰۷:۰۵ · هنوز متصل'],
  [{ ...visit('22:00', null, true), endedAt: '2025-12-25T20:30:00Z' }, 'از ۲۲:۰۰ تا ۲۴:۰۰'],
])('%j reads "%s"', (interval, text) => {
  expect(describePresenceInterval(interval)).toBe(text);
});
