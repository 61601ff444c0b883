/*
 * Runs alarms on a fake clock, so waits of minutes or months pass at once. Each test gets its own
 * alarms, which are closed before the real timers return, so no retry outlives its test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Alarms, createAlarms } from './alarms.ts';

let alarms: Alarms;
beforeEach(() => {
  // Comes before `Date.now` is handed over below, which would otherwise be the real clock's
  // function.
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  alarms = createAlarms(Date.now);
});
afterEach(() => {
  alarms.close();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const failing = (times: number) => {
  const ring = vi.fn();
  for (let time = 0; time < times; time += 1) ring.mockRejectedValueOnce(new Error('disk full'));
  return ring;
};

test('a failed alarm rings until it goes well, then no more, and complains once', async () => {
  // The retries wait 1, 2 and then 18 times 4 seconds, so call 21 comes after about 75 seconds.
  const ring = failing(20);
  alarms.set('match', Date.now() + 100, ring);
  await vi.advanceTimersByTimeAsync(10 * 60_000);
  expect(ring).toHaveBeenCalledTimes(21);
  expect(console.error).toHaveBeenCalledOnce();
});

test('what replaced a failed alarm, from outside or from itself, is all that rings', async () => {
  const old = failing(1);
  const next = vi.fn();
  alarms.runNow('match', old);
  // Takes the name before the rejection above is handled, so the retry gives way to it.
  alarms.set('match', Date.now() + 5000, next);
  alarms.runNow('other', () => {
    alarms.set('other', Date.now() + 5000, next);
    throw new Error('disk full');
  });
  const cleared = failing(1);
  alarms.runNow('third', cleared);
  // Lets the failure be handled, so that `clear` has a waiting retry to remove.
  await vi.advanceTimersByTimeAsync(0);
  alarms.clear('third');
  await vi.advanceTimersByTimeAsync(60_000);
  expect([old, next, cleared].map(({ mock }) => mock.calls.length)).toEqual([1, 2, 1]);
});

test('an alarm far beyond what a timer can wait rings at its time, not at once', async () => {
  const ring = vi.fn();
  const days = 24 * 60 * 60_000;
  // One timer can wait about 24.8 days, so this takes three in a row.
  alarms.set('window', Date.now() + 60 * days, ring);
  await vi.advanceTimersByTimeAsync(59 * days);
  expect(ring).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(days);
  expect(ring).toHaveBeenCalledOnce();
});
