/*
 * Checks the three ways `moveFocus` treats a new pose: gliding, following a fall, and jumping.
 */
import { expect, test } from 'vitest';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { moveFocus } from './ArenaFollowCamera.tsx';

const pose: ArenaPlayerPose = { id: 'sara', x: 0, y: 0, z: 0, yaw: 0, motion: 'walk' };
const fallen = { ...pose, x: 3, y: -7, motion: 'fall' } as const;

test('the camera glides after a character that runs', () => {
  const { x } = moveFocus(pose, { ...pose, x: 1 }, 1 / 60);
  expect(x).toBeGreaterThan(0.1);
  expect(x).toBeLessThan(0.3);
});

test('it looks after one that falls, and is back at the start in the same frame', () => {
  // The focus already has the lowest height, -1.7, so a character at -7 cannot pull it further
  // down.
  const focus = moveFocus({ ...fallen, y: -1.7 }, fallen, 1);
  expect(focus.y).toBeCloseTo(-1.7);
  expect(moveFocus(focus, { ...pose, motion: 'idle' }, 1 / 60)).toEqual({ x: 0, y: 0, z: 0, motion: 'idle' });
});

test('it jumps to a character far away instead of flying there', () => {
  // 6 units exceed the limit of 5, so no damping applies.
  expect(moveFocus(pose, { ...pose, z: 6 }, 1 / 60).z).toBe(6);
});
