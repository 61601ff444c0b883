/*
 * Checks that the two built-in effect documents get through the parser and that the splash curve
 * holds its end values outside its duration.
 */
import { expect, it } from 'vitest';
import { bloodSplashCurve } from './bloodSplash.ts';
import { bombExplosionEffectJson } from './bombExplosion.ts';
import { muzzleFlashEffect } from './muzzleFlash.ts';
import { parseEffectDocument } from './readEffect.ts';

it('the built-in documents are whole', () => {
  expect(parseEffectDocument(bombExplosionEffectJson)).toMatchObject({ id: 'bomb-explosion', space: '3d' });
  expect(muzzleFlashEffect.layers.map(({ pivotX }) => pivotX)).toEqual([0.5, 0]);
});

// 297 ms is 0.22 of 1350 ms, where growth ends at 0.38 + 0.55 = 0.93.
it.each([
  [-50, 0.38, 1],
  [0, 0.38, 1],
  [297, 0.93, 1],
  [1350, 0.93, 0],
  [2000, 0.93, 0],
])('a splash after %d ms: size %f, opacity %f', (ms, scale, opacity) => {
  const curve = bloodSplashCurve(ms);
  expect(curve.scale).toBeCloseTo(scale);
  expect(curve.opacity).toBeCloseTo(opacity);
});
