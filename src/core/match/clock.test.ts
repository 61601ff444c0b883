/*
 * Checks how the clock module estimates the server's time from message times, round trips and HTTP
 * "Date" headers, and how it notices a changed device clock. The measurements are module state, so
 * a new instance is imported for each test. Fake timers move the date and the waiting time by
 * exact amounts.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

let clock: typeof import('./clock.ts');
beforeEach(async () => {
  vi.resetModules();
  clock = await import('./clock.ts');
});

describe('server clock', () => {
  // Sorted, the third row is -50, 10, 30, 100, and the middle pair averages 20. The last row has
  // 13 samples, of which 12 are kept: the first 5000 drops out, leaving six of each value and a
  // median of 2500.
  it.each([
    [[], 0],
    [[100, -50, 30], 30],
    [[100, -50, 30, 10], 20],
    [[-3, -2], -2],
    [[5000, ...Array(11).fill(0), 0], 0],
    [[5000, 5000, 5000, 5000, 5000, 5000, 5000, 0, 0, 0, 0, 0, 0], 2500],
  ])('samples %j give the offset %d', (samples, offset) => {
    for (const sample of samples) clock.recordServerTime(1_000_000 + sample, 1_000_000);
    expect(clock.getServerClockOffset()).toBe(offset);
  });

  it('takes off the time that a message has travelled', () => {
    vi.useFakeTimers({ now: 1_000_000 });
    // The median round trip is 300, so one way takes 150. The message was sent at 999,850 local
    // time, and 1,000,500 less that is 650.
    for (const roundTrip of [900, 300, 300]) clock.recordRoundTrip(roundTrip);
    clock.recordServerTime(1_000_500);
    expect(clock.getServerClockOffset()).toBe(650);
    vi.useRealTimers();
  });

  it('learns nothing from messages without a time', () => {
    clock.recordServerTime(1100, 1000);
    for (const time of [0, -5, Number.NaN, undefined]) clock.recordServerTime(time, 1000);
    expect(clock.getServerClockOffset()).toBe(100);
  });
});

describe('a device clock that is off', () => {
  const serverTime = Date.parse('2026-03-01T12:00:00Z');
  const header = (time: number) => new Date(time).toUTCString();
  const hour = 3_600_000;
  beforeEach(() => {
    // Runs after the outer hook, so the module is imported before the timers are faked.
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  // A shift of 400 ms lies within the tolerance and is left alone. With an hour, the offset is
  // replaced by one that assumes the header was written halfway through the 300 ms wait.
  it.each([0, 400, hour, -hour, 24 * hour, 6 * 60_000])(
    'by %d ms is put right by the first answer',
    (shift) => {
      vi.setSystemTime(serverTime + shift);
      const learn = clock.timeCall();
      vi.advanceTimersByTime(300);
      learn(header(serverTime + 200));
      expect(Math.abs(clock.getServerNow() - (serverTime + 300))).toBeLessThan(2000);
    },
  );

  it('does not mistake a slow answer for a wrong clock', () => {
    vi.setSystemTime(serverTime);
    clock.recordServerTime(serverTime + 70);
    const learn = clock.timeCall();
    // The estimate is 20,070 ms past the header's time, which the wait of 20,000 ms plus 2000 ms
    // of precision still explains.
    vi.advanceTimersByTime(20_000);
    learn(header(serverTime + 100));
    expect(clock.getServerClockOffset()).toBe(70);
    learn(null);
    learn('soon');
    expect(clock.getServerClockOffset()).toBe(70);
  });

  it('is noticed when it is set during play, and the next answer counts', () => {
    vi.setSystemTime(serverTime);
    clock.recordServerTime(serverTime);
    const onJump = vi.fn();
    const stop = clock.watchDeviceClock(onJump);
    vi.advanceTimersByTime(5000);
    expect(onJump).not.toHaveBeenCalled();
    vi.setSystemTime(serverTime - hour);
    vi.advanceTimersByTime(1000);
    expect(onJump).toHaveBeenCalledOnce();
    clock.timeCall()(header(serverTime + 6000));
    expect(Math.abs(clock.getServerNow() - serverTime - 6000)).toBeLessThan(1500);
    stop();
    expect(vi.getTimerCount()).toBe(0);
  });
});

it('the game clock stands still during a pause', () => {
  clock.holdGameClock(1_000_000);
  expect(clock.getGameNow()).toBe(1_000_000);
  expect(clock.getGameNow(() => 5)).toBe(1_000_000);
  clock.holdGameClock(null);
  expect(clock.getGameNow(() => 5)).toBe(5);
});
