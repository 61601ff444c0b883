/*
 * Feeds claimed positions to `CheckedPose` on a simulated clock, so that no test waits. One helper
 * replays a ten-second run over a line with chosen delays; the other tests call the class directly
 * for silences and leaps.
 */
import { expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { CheckedPose } from './poses.ts';

const at = (x: number) => ({ id: 'sara', x, y: 0, z: 0, yaw: 0, motion: 'walk' as const });

/** Distance that the server accepts in ten seconds from a page that claims to run at this speed. */
function run(speed: number, delay: () => number) {
  const checked = new CheckedPose(at(0), 0);
  const arrivals = Array.from({ length: 200 }, (_, index) => ({
    x: (index * speed) / 20,
    time: index * 50 + delay(),
  })).sort((a, b) => a.time - b.time);
  for (let tick = 0; tick < 10_500; tick += 25) {
    // Only the newest arrival of each 25 ms window is offered, as `CheckedPose` expects one offer
    // a tick.
    const latest = arrivals.filter(({ time }) => time > tick - 25 && time <= tick).at(-1);
    if (latest) checked.offer(at(latest.x), tick);
  }
  return checked.pose.x;
}

test('who runs as fast as people can gets there over any line, who is faster does not', () => {
  const random = createRandom(3);
  expect(run(arenaRunSpeed, () => 0)).toBeCloseTo(199 * 0.05 * arenaRunSpeed);
  expect(run(arenaRunSpeed, () => random() * 150)).toBeGreaterThan(9.7 * arenaRunSpeed);
  // A connection that stalls for a second, then delivers everything at once.
  let sent = -1;
  const halting = () => {
    sent += 1;
    // Messages 60 to 79 all arrive at 4000 ms, together with number 80.
    return sent >= 60 && sent < 80 ? (80 - sent) * 50 : 0;
  };
  expect(run(arenaRunSpeed, halting)).toBeCloseTo(199 * 0.05 * arenaRunSpeed);
  // These claims outrun the reach, which grows at 1.2 times the run speed, so after the first
  // refusal the rest are refused too.
  expect(run(2 * arenaRunSpeed, () => 0)).toBeLessThan(1.3 * 10 * arenaRunSpeed);
});

test('who falls silent while he runs is believed where he could be, but not for long', () => {
  for (const [silentMs, isBelieved] of [
    [1200, true],
    [5000, false],
  ] as const) {
    const checked = new CheckedPose(at(0), 0);
    // With 5000 ms, the last rest at 4950 moves the accepted time to 3450: only 1.55 seconds of
    // running count.
    for (let now = 50; now < silentMs; now += 50) checked.rest(now);
    expect(checked.offer(at((silentMs / 1000) * arenaRunSpeed), silentMs)).toBe(isBelieved);
  }
});

test('nobody leaps, however long he stood still, and after a gap he may be as far as he could run', () => {
  const checked = new CheckedPose(at(0), 0);
  for (let now = 0; now <= 60_000; now += 50) checked.offer(at(0), now);
  expect(checked.offer(at(2), 60_050)).toBe(false);
  expect(checked.offer(at(Number.MAX_VALUE), 61_000)).toBe(false);
  // Refusals change neither pose nor time, so the whole second since 60,000 counts.
  expect(checked.offer(at(2), 61_000)).toBe(true);
});
