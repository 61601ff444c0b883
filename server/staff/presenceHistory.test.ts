/*
 * Checks the record of when users were connected and how many were online at once, against a store
 * in memory that is new for each test. Times are written as Tehran clock time and expected in UTC,
 * so Tehran midnight shows as 20:30Z of the day before. Most tests hand the times in as arguments;
 * the one about a crash goes through the presence and alarm code and needs fake timers instead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createAlarms } from '../alarms.ts';
import { createPresence } from '../channel/presence.ts';
import { createUser } from '../players/account.ts';
import { openStore, type Store } from '../store.ts';
import {
  beginVisit,
  endVisit,
  listVisitDays,
  readPeaks,
  readVisitDay,
  recordOnline,
} from './presenceHistory.ts';

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;
/** A time in Tehran. */
const at = (text: string) => Date.parse(`${text}+03:30`);

let store: Store;
beforeEach(() => {
  store = openStore(':memory:');
});
afterEach(() => {
  store.close();
  vi.useRealTimers();
});

const visit = (start: string, end: string) => {
  beginVisit(store, 'sara', at(start));
  endVisit(store, 'sara', at(end));
};

test('a visit over midnight is cut there, in Tehran', () => {
  visit('2026-03-01T09:00', '2026-03-01T09:30');
  visit('2026-03-01T23:00', '2026-03-02T01:00');
  const now = at('2026-03-02T12:00');
  expect(listVisitDays(store, 'sara', now)).toEqual(['2026-03-02', '2026-03-01']);
  expect(readVisitDay(store, 'sara', '2026-03-01', undefined, now).intervals).toEqual([
    { startedAt: '2026-03-01T19:30:00.000Z', endedAt: '2026-03-01T20:30:00.000Z', endsAtMidnight: true },
    { startedAt: '2026-03-01T05:30:00.000Z', endedAt: '2026-03-01T06:00:00.000Z', endsAtMidnight: false },
  ]);
  expect(readVisitDay(store, 'sara', '2026-03-02', undefined, now).intervals).toEqual([
    { startedAt: '2026-03-01T20:30:00.000Z', endedAt: '2026-03-01T21:30:00.000Z', endsAtMidnight: false },
  ]);
});

test('whoever is still connected has no end today, and midnight as the end of earlier days', () => {
  beginVisit(store, 'sara', at('2026-03-01T22:00'));
  const now = at('2026-03-03T10:00');
  const ends = ['2026-03-01', '2026-03-02', '2026-03-03'].map((day) => {
    const [interval] = readVisitDay(store, 'sara', day, undefined, now).intervals;
    return [interval?.endedAt, interval?.endsAtMidnight];
  });
  expect(ends).toEqual([
    ['2026-03-01T20:30:00.000Z', true],
    ['2026-03-02T20:30:00.000Z', true],
    [null, false],
  ]);
});

test('pages go back to the first visit, also while new ones come', () => {
  const start = at('2026-03-01T06:00');
  const come = (index: number) => {
    beginVisit(store, 'sara', start + index * 60_000);
    endVisit(store, 'sara', start + index * 60_000 + 30_000);
  };
  for (let index = 0; index < 120; index += 1) come(index);
  const now = start + dayMs / 2;
  const seen: string[] = [];
  let before: string | undefined;
  do {
    const page = readVisitDay(store, 'sara', '2026-03-01', before, now);
    seen.push(...page.intervals.map(({ startedAt }) => startedAt));
    before = page.nextBefore ?? undefined;
    // 120 visits make pages of 50, 50 and 20. The cursors are 70 and 20, counts of older visits,
    // so the visits added here at minutes 250, 300 and 320 go behind them and shift nothing.
    come(200 + seen.length);
  } while (before);
  expect(new Set(seen).size).toBe(120);
  expect(seen).toEqual([...seen].sort().reverse());
});

test('after a crash a visit ends when the server last lived; a month later it is forgotten', () => {
  vi.useFakeTimers({ now: at('2026-03-01T12:00') });
  const { id } = createUser(store, Date.now(), { fullName: 'سارا' });
  // Stands for one start of the server: new alarms and presence over the same store, so the second
  // start finds what the first one left.
  const start = () => {
    const alarms = createAlarms(Date.now);
    return { alarms, presence: createPresence(store, alarms, Date.now, () => {}) };
  };
  const first = start();
  first.presence.connect(id);
  vi.advanceTimersByTime(10 * 60_000);
  // Nothing is written any more, as after kill -9.
  first.alarms.close();

  vi.setSystemTime(at('2026-03-01T18:00'));
  const second = start();
  // The end is 12:10 in Tehran, the last time recorded before the alarms stopped, not 18:00, when
  // the second start finds the visit open.
  const { intervals } = readVisitDay(store, id, '2026-03-01', undefined, Date.now());
  expect(intervals).toEqual([
    { startedAt: '2026-03-01T08:30:00.000Z', endedAt: '2026-03-01T08:40:00.000Z', endsAtMidnight: false },
  ]);
  expect(readPeaks(store, Date.now()).days[0]?.hourlyPeaks.slice(11, 14)).toEqual([null, 1, null]);

  // Thirty days are kept, today included, so on 31 March the history begins on 2 March and the
  // visit of 1 March falls out. Recording the number online is what triggers the deleting.
  vi.setSystemTime(at('2026-03-31T00:00'));
  recordOnline(store, 0, Date.now());
  expect(listVisitDays(store, id, Date.now())).toEqual([]);
  // The list above leaves out old days by itself, so it is the size that shows that the record is
  // gone.
  expect(store.visitDays.size).toBe(0);
  second.alarms.close();
});

test('every hour keeps the most people who were online at once; hours to come have none', () => {
  const noon = at('2026-03-02T12:10');
  recordOnline(store, 3, noon - dayMs);
  // Minutes after 12:10: the first three fall in hour 12 with a peak of 9, and the fourth, at
  // 13:10, opens hour 13 with 5.
  for (const [minutes, online] of [
    [0, 4],
    [20, 9],
    [40, 2],
    [60, 5],
  ] as const) {
    recordOnline(store, online, noon + minutes * 60_000);
  }
  const { days } = readPeaks(store, noon + hourMs);
  expect(days.map(({ day }) => day)).toEqual(['2026-03-02', '2026-03-01']);
  expect(days[0]?.hourlyPeaks.slice(11, 15)).toEqual([null, 9, 5, null]);
});
