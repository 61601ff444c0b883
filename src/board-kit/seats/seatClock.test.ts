/*
 * Checks the pure reading of a seat's clock, with fixed times in place of the running ones. The
 * helpers build a turn from its age in seconds and read it with the game's time equal to the
 * server's unless a test sets it apart. Percentages are rounded before they are compared.
 */
import { expect, it } from 'vitest';
import { formatCountdown, readSeatClock, type SeatTimes, turnBarColorClass } from './seatClock.ts';

const now = Date.parse('2026-03-21T12:00:00Z');
/**
 * A negative age puts the start in the future: -3 is a turn that begins in three seconds.
 */
const turn = (startedBefore: number): Partial<SeatTimes> => ({
  isCurrentTurn: true,
  turnStartedAt: new Date(now - startedBefore * 1000).toISOString(),
  turnDurationSeconds: 30,
});
const read = (times: Partial<SeatTimes>, gameNow = now) =>
  readSeatClock({ isCurrentTurn: false, isConnected: true, ...times }, gameNow, now);

it.each([
  ['ahead', turn(-3), { isActiveTurn: false, isWaitingForTurn: true, turnPercent: null }],
  ['just begun', turn(0), { isActiveTurn: true, isWaitingForTurn: false, turnPercent: 100 }],
  ['over', turn(40), { isActiveTurn: true, turnPercent: 0 }],
  ['without a clock', { isCurrentTurn: true }, { isActiveTurn: true, turnPercent: null }],
  ["another player's", { ...turn(3), isCurrentTurn: false }, { isActiveTurn: false, turnPercent: null }],
])('a turn that is %s', (_case, times, expected) => expect(read(times)).toMatchObject(expected));

// One case for each colour: 10 of 30 seconds is 33.3 percent, just above the limit of 30 for
// yellow, while 4 seconds is 13.3 and falls below 15.
it.each([
  [10, 33, 'bg-yellow-400'],
  [6, 20, 'bg-orange-500'],
  [4, 13, 'bg-red-500'],
  [16, 53, 'bg-sky-400'],
])('with %d of 30 seconds left shows %d percent in %s', (left, percent, color) => {
  const { turnPercent } = read(turn(30 - left));
  expect(Math.round(turnPercent ?? 0)).toBe(percent);
  expect(turnBarColorClass(turnPercent ?? 0)).toBe(color);
});

it('a pause stops the turn but not the grace time', () => {
  const away = { isConnected: false, disconnectedUntil: now + 64_100 };
  // The game's time is 15 seconds behind, so only 5 of the 20 seconds count and 25 of 30 remain.
  // The grace period uses the real time: 64.1 seconds round up to 65.
  const clock = read({ ...turn(20), ...away }, now - 15_000);
  expect(Math.round(clock.turnPercent ?? 0)).toBe(83);
  expect(formatCountdown(clock.offlineSeconds ?? 0)).toBe('1:05');
  expect(read({ ...away, disconnectedUntil: now - 5 }).offlineSeconds).toBe(0);
  expect(read({ ...away, isConnected: true }).offlineSeconds).toBeNull();
});
