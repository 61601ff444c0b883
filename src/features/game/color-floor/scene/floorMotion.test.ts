/*
 * Drives `FloorMotion` with made-up rounds and times, without a renderer or real clock. Each test
 * passes the round, when it was received and the present time to `step`, then reads the arrays and
 * the list of sounds heard.
 */
import { expect, test } from 'vitest';
import type { ColorFloorRound } from '#rules/records/realtime.ts';
import { FloorMotion } from './floorMotion.ts';

function listen() {
  const heard: string[] = [];
  return { heard, motion: new FloorMotion((sound) => heard.push(sound)) };
}

/**
 * Only tile 7 drops within the times tested; the others wait until 90 seconds.
 */
const survival = (elapsedMs: number, endedAtMs: number | null = null): ColorFloorRound => ({
  phase: 'survival',
  stage: 1,
  target: 'red',
  remainingMs: 0,
  tiles: [],
  elapsedMs,
  endedAtMs,
  dropAtMs: Array.from({ length: 64 }, (_, tile) => (tile === 7 ? 5000 : 90_000)),
});

const drop = (remainingMs: number): ColorFloorRound => ({
  phase: 'drop',
  stage: 3,
  target: 'blue',
  remainingMs,
  tiles: ['blue', 'red', 'white'],
});

test('a tile warns 1200 ms, drops, and is heard once for each, also when a late snapshot puts the clock back', () => {
  const { heard, motion } = listen();
  // Snapshots every 250 ms; each second one says 60 ms less than it should.
  for (let now = 0; now < 8000; now += 10) {
    // At 490 the clock reads 250 + 240 = 490. At 500 the new snapshot says 440, so the clock has
    // to hold at 490 until the snapshot catches up.
    const sent = Math.floor(now / 250) * 250;
    const late = sent % 500 === 0 ? 60 : 0;
    motion.step(survival(Math.max(0, sent - late)), sent, now, false);
    const [sink = 0, heat = 0, shake = 0] = [motion.sink[7], motion.heat[7], motion.shake[7]];
    // The warning is due at 5000 - 1200 = 3800. The bounds leave room for a clock that is up to 60
    // ms late.
    if (now < 3750) expect([sink, heat, shake]).toEqual([0, 0, 0]);
    if (now > 3900 && now < 4900) expect([sink, heat > 0.4]).toEqual([0, true]);
    if (now > 6000) expect([sink > 6, sink <= 14, shake]).toEqual([true, true, 0]);
  }
  expect(heard).toEqual(['rattle', 'fall']);
});

test('a stalled clock runs on for 250 ms, and not at all while paused', () => {
  const { heard, motion } = listen();
  motion.step(survival(4900), 0, 0, false);
  motion.step(survival(4900), 0, 5000, false);
  // The age of 5000 counts as 250, so the clock is at 5150, which is 150 ms after the drop.
  expect(motion.sink[7]).toBeCloseTo(8 * 0.15 ** 2);
  expect(heard).toEqual(['fall']);
  const paused = listen();
  paused.motion.step(survival(4900), 0, 200, true);
  expect([paused.motion.sink[7], paused.heard]).toEqual([0, []]);
});

test('tiles that would drop after the decision stay quiet', () => {
  const { heard, motion } = listen();
  // At 4800 tile 7 would be warning, but its drop at 5000 is after the end at 4600.
  motion.step(survival(4700, 4600), 0, 100, false);
  expect([motion.heat[7], heard]).toEqual([0, []]);
});

test('all tiles but those of the target drop; who comes later sees them fallen and hears nothing', () => {
  const { heard, motion } = listen();
  motion.step(drop(2600), 0, 0, false);
  // 1.28 is 8 * 0.4 ** 2, so the fall began 400 ms ago, too long for its sound.
  expect([...motion.sink.slice(0, 3)]).toEqual([0, expect.closeTo(1.28), expect.closeTo(1.28)]);
  expect(heard).toEqual([]);
  const present = listen();
  for (const now of [0, 100, 200]) present.motion.step(drop(3000), 0, now, false);
  expect(present.heard).toEqual(['fall']);
});
