/*
 * Feeds hand-made snapshots through a real SnapshotBuffer into OwnCharacter and steps it frame by
 * frame. The first test covers free prediction on the platform, the second the handover between
 * page and server on the colour floor. Both depend on the order of their steps, since the
 * prediction carries over from one to the next.
 */
import { expect, test } from 'vitest';
import type { ArenaPlayerPose, ColorFloorRound } from '#rules/records/realtime.ts';
import { arenaRunSpeed, colorFloorPositionLimit } from '#rules/sharedCharacter.ts';
import { OwnCharacter } from './ownCharacter.ts';
import { SnapshotBuffer } from './snapshotBuffer.ts';

const spawn: ArenaPlayerPose = { id: 'sara', x: 0, y: 0, z: 0, yaw: 0, motion: 'idle' };
const match = { matchId: 'match', roomId: 'room' };
const right = { x: 1, z: 0 };

test('on the platform the page moves its character at once, over the edge and back to the start', () => {
  const buffer = new SnapshotBuffer();
  const own = new OwnCharacter();
  const serve = (tick: number, x: number) => {
    const data = { players: [{ ...spawn, x }], endsAt: 0 };
    buffer.push({ ...match, gameSlug: 'arena_3d', tick, serverTime: tick * 50, data }, tick * 50);
  };
  // Without a snapshot there is nothing to start from, so the spawn pose is shown.
  expect(own.step(buffer, [], spawn, right, 0.02, 0)).toEqual({ pose: spawn, isPredicted: false });
  serve(1, 14.9);
  expect(own.step(buffer, [], spawn, right, 0.02, 0).pose.x).toBeCloseTo(14.9 + 0.02 * arenaRunSpeed);
  // A later snapshot with an earlier position of his must not move him back.
  serve(2, 14.9);
  // The duration of a frame is limited.
  expect(own.step(buffer, [], spawn, right, 5, 0).pose.x).toBeCloseTo(14.9 + 0.07 * arenaRunSpeed);
  expect(own.step(buffer, [], spawn, right, 0.05, 0).pose.motion).toBe('fall');
  // 25 frames of 0.05 seconds make 1.25 seconds of falling; the frame after them puts him back at
  // the start.
  const heights = Array.from({ length: 25 }, () => own.step(buffer, [], spawn, undefined, 0.05, 0).pose.y);
  expect(Math.min(...heights)).toBeLessThan(-7);
  expect(own.step(buffer, [], spawn, undefined, 0.05, 0).pose).toEqual(spawn);

  // A reset begins a new stream: tick 1 is accepted again, and the prediction restarts from the
  // served x of 3.
  buffer.reset();
  serve(1, 3);
  expect(own.step(buffer, [], spawn, undefined, 0.05, 0).pose.x).toBe(3);
});

test('on the colour floor the server has the last word on falls', () => {
  const buffer = new SnapshotBuffer();
  const own = new OwnCharacter();
  let tick = 0;
  const serve = (round: Partial<ColorFloorRound>, pose: Partial<ArenaPlayerPose>) => {
    tick += 1;
    const full: ColorFloorRound = {
      phase: 'move',
      stage: 1,
      target: 'red',
      remainingMs: 0,
      tiles: [],
      ...round,
    };
    const data = { players: [{ ...spawn, ...pose }], round: full };
    // Server time and local time are equal, so the clock offset stays 0.
    buffer.push({ ...match, gameSlug: 'color_floor', tick, serverTime: tick * 250, data }, tick * 250);
  };
  const step = (shown: ArenaPlayerPose[] = []) => own.step(buffer, shown, spawn, right, 0.05, tick * 250);

  serve({}, { x: 8.7 });
  expect(step()).toMatchObject({ pose: { x: colorFloorPositionLimit, motion: 'walk' }, isPredicted: true });
  // The new stage discards the prediction, which stood at the limit, and starts from the served 1.
  serve({ stage: 2 }, { x: 1 });
  expect(step().pose.x).toBeCloseTo(1 + 0.05 * arenaRunSpeed);
  // His last steps are still on their way to the server.
  serve({ phase: 'drop', stage: 2, remainingMs: 2750 }, { x: 0.5 });
  expect(step()).toMatchObject({ pose: { x: 1 + 0.05 * arenaRunSpeed, motion: 'idle' }, isPredicted: false });
  // One second later the grace for late steps is over, and the server's position replaces his own.
  serve({ phase: 'drop', stage: 2, remainingMs: 1750 }, { x: 2 });
  expect(step()).toMatchObject({ pose: { x: 2 }, isPredicted: false });
  serve({ phase: 'drop', stage: 2 }, { x: 2, y: -5, motion: 'fall' });
  // The buffer doesn't show him falling yet, so he stays at floor height although the server has
  // him at -5. Once he falls there, its height counts.
  expect(step().pose.y).toBe(0);
  expect(step([{ ...spawn, y: -1, motion: 'fall' }]).pose.y).toBe(-1);

  // Who runs on in the air gets no further once it is too late.
  const dropAtMs = Array(64).fill(1000);
  // All 64 tiles drop at 1000 ms. At 1400 ms he can still run on; at 1500 ms his stick is ignored
  // and he stands where he was.
  serve({ phase: 'survival', endedAtMs: null, elapsedMs: 1400, dropAtMs }, { x: 4 });
  expect(step().pose.x).toBeGreaterThan(4);
  const { x } = step().pose;
  serve({ phase: 'survival', endedAtMs: null, elapsedMs: 1500, dropAtMs }, { x: 4 });
  expect(step().pose).toMatchObject({ x, motion: 'idle' });

  // Who runs into a hole is back at it before he falls, without a jump.
  serve({ phase: 'survival', endedAtMs: null }, { x: 4 });
  for (let frame = 0; frame < 8; frame += 1) step();
  serve({ phase: 'survival', endedAtMs: null }, { x: 4.2, motion: 'fall' });
  // A frame covers 1 - exp(-12 * 0.05), about 45% of the remaining way, so after eight less than
  // 1% is left.
  const places = Array.from({ length: 8 }, () => step().pose.x);
  expect(places[0]).toBeGreaterThan(4.5);
  expect(places.at(-1)).toBeCloseTo(4.2, 1);
});
