/*
 * Checks that blending in a bone merges repeated slots, scales the others down and sorts by
 * weight.
 */
import { expect, test } from 'vitest';
import { blendInfluence } from './influences.ts';

test('a bone takes its share of a vertex from all others', () => {
  const indices = [3, 5, 3, 7];
  const weights = [0.4, 0.3, 0.2, 0.1];
  // Bone 3 has 0.4 + 0.2 = 0.6, which halves to 0.3.
  blendInfluence(indices, weights, 9, 0.5);
  expect(indices).toEqual([9, 3, 5, 7]);
  expect(weights).toEqual([0.5, 0.3, 0.15, 0.05].map((weight) => expect.closeTo(weight)));
});
