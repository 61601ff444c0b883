/*
 * Drives one ticker through fake time and checks the spread of ticks between matches and the
 * recovery after a delay. The ticker is made anew for each test and closed while the fake timers
 * are still installed, since its pending timeout belongs to them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTicker, type Ticker } from './ticker.ts';

let ticker: Ticker;
beforeEach(() => {
  vi.useFakeTimers();
  ticker = createTicker();
});
afterEach(() => {
  ticker.close();
  vi.useRealTimers();
});

test('matches that begin together tick at different moments, each evenly', () => {
  const rung = new Map<number, number[]>();
  for (let match = 0; match < 50; match += 1) {
    const begin = ticker.start(String(match), 25, (tick) => {
      // Stores how late the tick is against its ideal moment. `begin` is already set, because
      // callbacks run only from a timer, after `start` has returned.
      rung.get(match)?.push(performance.now() - (begin + tick * 25));
    });
    rung.set(match, []);
  }
  const atOnce: number[] = [];
  for (let ms = 0; ms < 1000; ms += 1) {
    const before = [...rung.values()].reduce((sum, late) => sum + late.length, 0);
    vi.advanceTimersByTime(1);
    atOnce.push([...rung.values()].reduce((sum, late) => sum + late.length, 0) - before);
  }
  expect(Math.max(...atOnce)).toBeLessThanOrEqual(4);
  for (const late of rung.values()) {
    // 1000 ms hold 40 periods of 25 ms; a phase shift below one period can cost one tick.
    expect(late.length).toBeGreaterThanOrEqual(39);
    expect(Math.max(...late)).toBeLessThanOrEqual(2);
  }
});

test('ticks that come too late are left out, and a fault stops nobody else', () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const ticks: number[] = [];
  let held = 0;
  // Bound before the spy replaces `now`, or the mock would call itself.
  const clock = performance.now.bind(performance);
  vi.spyOn(performance, 'now').mockImplementation(() => clock() + held);
  ticker.start('broken', 25, () => {
    throw new Error('broken');
  });
  ticker.start('late', 25, (tick) => {
    ticks.push(tick);
    // Blocks the event loop for 110 ms.
    if (tick === 2) held = 110;
    if (tick === 10) ticker.stop('late');
  });
  vi.advanceTimersByTime(1000);
  // The second match starts at about 15.45 ms, so tick 2 comes at about 66 ms and the clock then
  // jumps to 176. (176 - 15.45) / 25 is 6.4: tick 6 follows, and 3 to 5 are dropped.
  expect(ticks).toEqual([0, 1, 2, 6, 7, 8, 9, 10]);
  expect(complaint).toHaveBeenCalled();
  vi.restoreAllMocks();
});
