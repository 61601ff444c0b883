/*
 * Checks how `ArenaControls.move` turns the stick by the camera's yaw into a ground direction.
 */
import { expect, test } from 'vitest';
import { ArenaControls } from './arenaControls.ts';

/**
 * Both parts of a diagonal with length 1, which `move` therefore does not shorten.
 */
const half = Math.SQRT1_2;

test.each([
  ['away from the camera', { x: 0, y: -1 }, 0, { x: 0, z: 1 }],
  ['towards the camera', { x: 0, y: 1 }, 0, { x: 0, z: -1 }],
  ['to the right of the screen', { x: 1, y: 0 }, 0, { x: -1, z: 0 }],
  ['away from a camera that looks along x', { x: 0, y: -1 }, Math.PI / 2, { x: 1, z: 0 }],
  ['to the right when it looks along x', { x: 1, y: 0 }, Math.PI / 2, { x: 0, z: 1 }],
  ['slowly', { x: 0, y: -0.5 }, Math.PI, { x: 0, z: -0.5 }],
  ['into a corner', { x: half, y: -half }, 0, { x: -half, z: half }],
])('the stick leads %s', (_, stick, renderedYaw, expected) => {
  const controls = new ArenaControls();
  controls.stick = stick;
  const move = controls.move({ renderedYaw });
  // Compared loosely because the cosine of `Math.PI / 2` is not exactly zero.
  expect(move.x).toBeCloseTo(expected.x);
  expect(move.z).toBeCloseTo(expected.z);
});
