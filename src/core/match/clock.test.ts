import { beforeEach, describe, expect, it, vi } from 'vitest';

let clock: typeof import('./clock.ts');
beforeEach(async () => {
  vi.resetModules();
  clock = await import('./clock.ts');
});

describe('server clock', () => {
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

  it('learns nothing from messages without a time', () => {
    clock.recordServerTime(1100, 1000);
    for (const time of [0, -5, Number.NaN, undefined]) clock.recordServerTime(time, 1000);
    expect(clock.getServerClockOffset()).toBe(100);
  });
});

it('the game clock stands still during a pause', () => {
  clock.holdGameClock(1_000_000);
  expect(clock.getGameNow()).toBe(1_000_000);
  expect(clock.getGameNow(() => 5)).toBe(1_000_000);
  clock.holdGameClock(null);
  expect(clock.getGameNow(() => 5)).toBe(5);
});
