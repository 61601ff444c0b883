/*
 * Checks the camera shift by rebuilding the camera's place from it and projecting the player and
 * the ball into the picture.
 */
import { expect, test } from 'vitest';
import { type FollowView, keepInView } from './keepInView.ts';

/** A tall phone; the camera looks along x. */
const view: FollowView = {
  subject: { x: -4, z: 3.5 },
  yaw: Math.PI / 2,
  distance: 6.3,
  height: 4.5,
  halfWidth: 0.488,
  halfHeight: 1.056,
  tilt: 0.27,
  freePart: 0.5,
};

test.each([
  ['above the other half', { x: 4, z: 2 }],
  ['at the other sideline', { x: -3, z: -4 }],
  ['behind the player', { x: -8, z: 1 }],
])('a ball %s and the player are both in the picture, over the controls', (_, ball) => {
  // With yaw at a quarter turn, ahead is +x and right is +z, so `back` lowers x and `aside` adds
  // to z.
  const { aside, back } = keepInView(view, ball);
  const eye = { x: view.subject.x - view.distance - back, z: view.subject.z + aside };
  for (const { x, z } of [view.subject, ball]) {
    const depth = x - eye.x;
    expect(Math.abs(z - eye.z)).toBeLessThan(depth * view.halfWidth);
    // For the ball behind the player the shift ends exactly at the limit of 0.5; 0.51 leaves room
    // for rounding.
    expect(Math.atan(view.height / depth) - view.tilt).toBeLessThan(Math.atan(0.51 * view.halfHeight));
  }
});

test('the camera stays where it is while it sees everything', () => {
  const { aside, back } = keepInView(view, { x: 3, z: 3 });
  // The ball is slightly to the left, so `aside` is -1 * 0 = -0, which toBe would tell apart from
  // 0.
  expect(Math.abs(aside) + back).toBe(0);
});
