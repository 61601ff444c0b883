/*
 * Plays recorded or hand-made streams through SnapshotBuffer and SmoothCharacters and judges what
 * would be displayed. The long test simulates ten minutes of running over a line with jitter and
 * losses, then counts faults frame by frame. The short ones cover a dead line and characters who
 * are moved at once instead of sliding.
 */
import { expect, test } from 'vitest';
import { integrateArenaPose } from '#rules/arenaMotion.ts';
import { createRandom } from '#rules/random.ts';
import type { ArenaPlayerPose, CharacterSnapshot } from '#rules/records/realtime.ts';
import { arenaSpawnPose } from '#rules/sharedCharacter.ts';
import { SmoothCharacters } from './smoothCharacters.ts';
import { SnapshotBuffer } from './snapshotBuffer.ts';

const minutes = 10;
const snapshotMs = 50;
const frameMs = 1000 / 60;

interface Line {
  leastDelay: number;
  mostDelay: number;
  /** Fraction of snapshots that are lost. */
  loss: number;
}

/** Simulates a player who runs to and fro with pauses. A displayed step against his direction is an error. */
function runAlong(line: Line) {
  // The fixed seed makes delays and losses the same in every run.
  const random = createRandom(7);
  const spawn: ArenaPlayerPose = { id: 'sara', ...arenaSpawnPose(0, 2), x: 0, z: 0 };
  const arrivals: { at: number; snapshot: CharacterSnapshot }[] = [];
  let pose = spawn;
  let direction = 1;
  for (let tick = 0; tick * snapshotMs < minutes * 60_000; tick += 1) {
    if (Math.abs(pose.x) > 9) direction = -Math.sign(pose.x);
    // He pauses for 10 of 70 ticks, half a second in every 3.5.
    const move = { x: tick % 70 < 10 ? 0 : direction, z: 0 };
    pose = integrateArenaPose(pose, spawn, move, snapshotMs / 1000, false);
    // The server's clock is far ahead of the local one, so the buffer has to work out the offset.
    const serverTime = 1_000_000 + tick * snapshotMs;
    const at = tick * snapshotMs + line.leastDelay + random() * (line.mostDelay - line.leastDelay);
    const snapshot: CharacterSnapshot = {
      gameSlug: 'arena_3d',
      matchId: 'match',
      roomId: 'room',
      tick,
      serverTime,
      data: { players: [pose], endsAt: 0 },
    };
    if (random() >= line.loss) arrivals.push({ at, snapshot });
  }
  // With up to 100 ms of jitter and 50 ms between snapshots, a later one can arrive first.
  return arrivals.sort((a, b) => a.at - b.at);
}

test.each([
  { leastDelay: 200, mostDelay: 250, loss: 0.05 },
  { leastDelay: 150, mostDelay: 250, loss: 0.05 },
])('characters run evenly over a bad line: %o', (line) => {
  const arrivals = runAlong(line);
  const buffer = new SnapshotBuffer();
  const characters = new SmoothCharacters();
  const steps: number[] = [];
  let slides = 0;
  let halts = 0;
  let last: ArenaPlayerPose | undefined;
  let next = 0;
  for (let now = 0; now < minutes * 60_000; now += frameMs) {
    // Everything that has arrived by this frame goes in before the frame is drawn, several
    // snapshots at once after a delay.
    for (let due = arrivals[next]; due && due.at <= now; due = arrivals[next]) {
      buffer.push(due.snapshot, due.at);
      next += 1;
    }
    const pose = characters.step(buffer, now)?.[0];
    if (pose && last) {
      const step = pose.x - last.x;
      steps.push(Math.abs(step));
      // Around a turn the last steps of the old direction are still being displayed.
      const isTurning = Math.abs(pose.x) > 8.5;
      // The sine of the yaw is the x part of where he faces, so a negative product means that he
      // slides backwards. The small tolerance absorbs rounding.
      if (!isTurning && step * Math.sin(pose.yaw) < -1e-9) slides += 1;
      // A halt is a running animation that hardly moves from its place.
      if (pose.motion === 'walk' && Math.abs(step) < 0.01) halts += 1;
    }
    last = pose;
  }
  // Ten minutes at 60 frames a second are 36,000 frames; the bound of 35,000 makes sure that the
  // checks below have enough to judge.
  expect(steps.length).toBeGreaterThan(minutes * 3500);
  expect(slides).toBe(0);
  expect(Math.max(...steps)).toBeLessThan(0.4);
  // Catching up with long steps has to stay rare: under 1% of the frames.
  expect(steps.filter((step) => step > 0.1).length / steps.length).toBeLessThan(0.01);
  // Without the delay after a gap, characters would stand still in one of thirteen frames.
  expect(halts / steps.length).toBeLessThan(0.02);
});

test('runners stand while the line is dead', () => {
  const buffer = new SnapshotBuffer();
  const characters = new SmoothCharacters();
  const players: ArenaPlayerPose[] = [{ id: 'sara', x: 1, y: 0, z: 0, yaw: 0, motion: 'walk' }];
  buffer.push(
    { gameSlug: 'arena_3d', matchId: '', roomId: '', tick: 0, serverTime: 0, data: { players, endsAt: 0 } },
    0,
  );
  // Half a second without news still counts as jitter; after two seconds the buffer is silent and
  // the walk becomes idle.
  const motions = [500, 2000].map((now) => characters.step(buffer, now)?.[0]?.motion);
  expect(motions).toEqual(['walk', 'idle']);
});

test('whoever was put elsewhere does not slide there', () => {
  const buffer = new SnapshotBuffer();
  const characters = new SmoothCharacters();
  const at = (tick: number, traits: Partial<ArenaPlayerPose>) => {
    const pose: ArenaPlayerPose = { id: 'sara', x: 0, y: 0, z: 0, yaw: 0, motion: 'idle', ...traits };
    const serverTime = tick * snapshotMs;
    const data = { players: [pose], endsAt: 0 };
    buffer.push({ gameSlug: 'arena_3d', matchId: '', roomId: '', tick, serverTime, data }, serverTime);
    // Arena characters are shown 100 ms in the past, so this frame displays exactly the snapshot
    // just pushed.
    return characters.step(buffer, serverTime + 100)?.[0]?.x;
  };
  expect(at(0, { motion: 'fall', x: 9 })).toBe(9);
  // The end of a fall is enough to skip the slide, however short the way.
  expect(at(1, { x: 6 })).toBe(6);
  // No fall this time: 6 units are simply too far for a stride.
  expect(at(2, { x: 0 })).toBe(0);
});
