/*
 * Places another character around the line from the camera to the followed one and checks whether
 * it hides him.
 */
import { expect, it } from 'vitest';
import { hidesSubject } from './sightLine.ts';

const eye = { x: 0, y: 3.2, z: -4.9 };
const subject = { x: 0, y: 0, z: 0 };

it.each([
  { where: 'right behind him', x: 0.1, z: -1, hides: true },
  { where: 'half behind him', x: 0.4, z: -1, hides: true },
  { where: 'behind him to the side', x: 0.6, z: -1, hides: false },
  { where: 'beside him', x: 0.5, z: 0, hides: false },
  { where: 'before him', x: 0, z: 1, hides: false },
  { where: 'so near to the camera that one looks over him', x: 0, z: -3.9, hides: false },
  { where: 'behind the camera', x: 0, z: -6, hides: false },
])('a character $where hides the followed one: $hides', ({ hides, x, z }) => {
  // `hides` starts as false, so no extra edge applies. At z = -1 the limit is 0.25 * (1 + 3.9 /
  // 4.9), about 0.45: 0.4 hides, 0.6 does not.
  expect(hidesSubject(eye, subject, { x, y: 0, z }, 1.85, false)).toBe(hides);
});
