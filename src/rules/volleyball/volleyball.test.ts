/*
 * Checks where volleyball teams start and whether the flight formulas agree with each other: a
 * launch computed for a target must reach it, clear the net and report the same landing time.
 */
import { expect, test } from 'vitest';
import { volleyballSpawnPose } from './court.ts';
import { flyOn, secondsOverNet, secondsToHeight, velocityTo } from './flight.ts';

test('teams alternate by position and stand in a row, facing the net', () => {
  // Five players split into three and two, so the pair stands at z -1.5 and 1.5.
  const places = Array.from({ length: 5 }, (_, place) => volleyballSpawnPose(place, 5));
  expect(places.map(({ x, z }) => [x, z])).toEqual([
    [-4, -2],
    [4, -1.5],
    [-4, 0],
    [4, 1.5],
    [-4, 2],
  ]);
  for (const { x, yaw } of places) expect(Math.sign(Math.sin(yaw))).toBe(-Math.sign(x));
});

test('a ball launched at a point lands there, and just passes the net when it takes the shortest time', () => {
  const [from, to] = [
    { x: -3, y: 2.8, z: 1 },
    { x: 6, y: 0.36, z: -2 },
  ];
  const seconds = secondsOverNet(from, to, 2.9);
  const flight = { at: from, velocity: velocityTo(from, to, seconds) };
  expect(secondsToHeight(flight, to.y)).toBeCloseTo(seconds);
  const { at } = flyOn(flight, seconds);
  for (const axis of ['x', 'y', 'z'] as const) expect(at[axis]).toBeCloseTo(to[axis]);
  // The net is 3 of the 9 units along x, hence a third of the time.
  expect(flyOn(flight, seconds / 3).at).toMatchObject({ x: expect.closeTo(0), y: expect.closeTo(2.9) });
  // The flight peaks near 2.97, well below 9.
  expect(secondsToHeight(flight, 9)).toBeNull();
});
