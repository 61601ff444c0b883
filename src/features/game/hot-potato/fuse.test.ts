/*
 * Pins the timing rules of the fuse at their edges: the running fuse, the intro before the first
 * round, the urgency with its beeps, and the last moment for a throw. Times are given relative to
 * a fixed start, so no real clock is involved.
 */
import { expect, test } from 'vitest';
import {
  canThrowArrive,
  computeHotPotatoFuse,
  getBeepIntervalMs,
  getBombUrgency,
  getHotPotatoIntroPhase,
} from './fuse.ts';

const start = Date.parse('2026-01-01T12:00:00.000Z');
const state = {
  status: 'playing',
  currentRound: 1,
  turnStartedAt: new Date(start).toISOString(),
  turnDurationSeconds: 20,
} as const;

// Rows list just the fields that matter, as toMatchObject ignores the rest. After 15 of 20 seconds
// 5 remain, a ratio of 0.25.
test.each([
  ['before its start', state, -1, { fuseStarted: false, remainingMs: 20_000 }],
  ['at its start', state, 0, { fuseStarted: true, remainingMs: 20_000 }],
  ['in the middle', state, 15_000, { fuseStarted: true, remainingRatio: 0.25, remainingSeconds: 5 }],
  ['after its end', state, 21_000, { remainingMs: 0 }],
  ['without a length', { ...state, turnDurationSeconds: 0 }, 0, { remainingMs: 1 }],
  ['that nobody has lit', { ...state, turnStartedAt: null }, 0, { fuseStarted: false, remainingMs: 20_000 }],
])('reads a fuse %s', (_, given, after, expected) => {
  expect(computeHotPotatoFuse(given, start + after)).toMatchObject(expected);
});

test.each([
  [-6201, false, null],
  [-6200, true, null],
  [-3001, true, null],
  [-3000, true, 3],
  [-2000, true, 2],
  [-1, true, 1],
  [0, false, null],
])('%d ms from the fuse the first round shows an intro: %s, %s', (after, introActive, countdown) => {
  expect(getHotPotatoIntroPhase(state, start + after)).toEqual({ introActive, countdown });
  expect(getHotPotatoIntroPhase({ ...state, currentRound: 2 }, start + after).introActive).toBe(false);
});

// A panic time of 0 or undefined gives the same result as 5. Urgency 2 means a beep every 500 ms,
// urgency 5 every 200.
test.each([
  [12, 5, 1],
  [5, 5, 1],
  [3.75, 5, 2],
  [2.5, 5, 5],
  [0, 5, 5],
  [3.75, 0, 2],
  [3.75, undefined, 2],
  [0.75, 0.2, 2],
])('with %d s left of a fuse that panics for %s s, the urgency is %d', (left, panic, urgency) => {
  expect(getBombUrgency(left, panic)).toBeCloseTo(urgency);
  expect(getBeepIntervalMs(left, panic)).toBeCloseTo(1000 / urgency);
});

test('nobody throws when it would be in vain, or after the fuse', () => {
  const fuse = { turnStartedAt: new Date(0).toISOString(), turnDurationSeconds: 10 };
  const canThrow = (now: number, travelMs: number) => canThrowArrive(fuse, now, travelMs);
  expect([canThrow(9999, 0), canThrow(10_000, 0)]).toEqual([true, false]);
  // A throw may land slightly late: 9700 + 700 is 400 ms past the end and allowed, 9800 + 700 is
  // 500 ms past and refused.
  expect([canThrow(9700, 700), canThrow(9800, 700)]).toEqual([true, false]);
});
