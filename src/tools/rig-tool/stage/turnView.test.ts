/*
 * Checks the goals that turnView picks for drags from the front, above and below, and the wrapping
 * of angles in shortestTurn.
 */
import { Spherical } from 'three';
import { expect, test } from 'vitest';
import { shortestTurn, turnView } from './turnView.ts';

/**
 * Rounding hides the small gap that turnView leaves at the poles, and "|| 0" turns -0 into 0,
 * which toEqual tells apart.
 */
const degrees = ({ phi, theta }: Spherical) =>
  [phi, theta].map((angle) => Math.round((angle * 180) / Math.PI)).map((angle) => angle || 0);
const view = (phi: number, theta: number) => new Spherical(3, (phi * Math.PI) / 180, (theta * Math.PI) / 180);

// Goals are phi, then theta, not folded into one turn: from above at 90, a drag down adds 180 and
// gives 270. The last row is a tie, which counts as horizontal.
test.each([
  { from: 'near the front', view: view(70, 34), drag: [60, 10], goal: [90, -90] },
  { from: 'near the front', view: view(70, 34), drag: [-60, 10], goal: [90, 90] },
  { from: 'near the front', view: view(70, 34), drag: [10, 60], goal: [0, 0] },
  { from: 'near the front', view: view(70, 34), drag: [10, -60], goal: [180, 0] },
  { from: 'above', view: view(0, 90), drag: [0, 60], goal: [90, 270] },
  { from: 'above', view: view(0, 90), drag: [0, -60], goal: [90, 90] },
  { from: 'below', view: view(180, 90), drag: [0, 60], goal: [90, 90] },
  { from: 'below', view: view(180, 90), drag: [0, -60], goal: [90, 270] },
  { from: 'above', view: view(0, 90), drag: [60, 60], goal: [90, 0] },
])('from $from a drag by $drag leads to $goal', ({ view: start, drag: [dx = 0, dy = 0], goal }) => {
  expect(degrees(turnView(start, dx, dy))).toEqual(goal);
});

test('the camera turns the short way round', () => {
  // From 3 to -3 the plain difference is -6; across the seam it is about 0.28.
  expect(shortestTurn(3, -3)).toBeCloseTo(2 * Math.PI - 6);
  expect(shortestTurn(-3, 3)).toBeCloseTo(6 - 2 * Math.PI);
  expect(shortestTurn(0, 5 * Math.PI + 0.5)).toBeCloseTo(0.5 - Math.PI);
});
