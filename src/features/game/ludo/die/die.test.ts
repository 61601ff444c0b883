import { expect, test } from 'vitest';
import { castRay, findTexture, hit, texture } from './cube.ts';
import { createMatrix, setLudoDiceFaceMatrix } from './matrix.ts';

/** Casts a ray through a point of the picture at a die that shows this face. */
function look(face: number, x: number, y: number): boolean {
  const r = createMatrix();
  setLudoDiceFaceMatrix(face, r);
  // Converts from view space to die space.
  const turnBack = (a: number, b: number, c: number) =>
    new Float32Array([0, 1, 2].map((axis) => r[axis]! * a + r[3 + axis]! * b + r[6 + axis]! * c));
  return castRay(turnBack(x, y, 2.5), turnBack(0, 0, -1));
}

test.each([1, 2, 3, 4, 5, 6])('a die that has rolled %i shows it, all over its top', (face) => {
  for (const [x, y] of [
    [0, 0],
    [0.6, 0.6],
    [-0.6, 0.3],
    [0.8, -0.5],
  ] as const) {
    expect(look(face, x, y)).toBe(true);
    findTexture();
    expect(texture.face).toBe(face);
  }
});

test('edges are round, corners are cut off', () => {
  expect([look(1, 0.98, 0), look(1, 0.98, 0.98), look(1, 1.02, 0)]).toEqual([true, false, false]);
  look(1, 0.9, 0);
  expect(Math.hypot(...hit.normal)).toBeCloseTo(1, 1);
  expect(hit.normal[0]).toBeGreaterThan(0.5);
});
