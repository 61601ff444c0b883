/*
 * Pins down the order of the encodings for a large, a medium and a small picture: the distinct
 * sides first, then the ten quality steps at the first side.
 */
import { expect, it } from 'vitest';
import { listAvatarEncodings } from './compressAvatarImage.ts';

it.each([
  [3000, [1080, 918, 780, 663, 563, 478]],
  [600, [600, 510, 433]],
  [200, [200]],
])('a picture of %i pixels loses quality first, then size, and never grows', (side, sides) => {
  const encodings = listAvatarEncodings(side);
  expect([...new Set(encodings.map((encoding) => encoding.side))]).toEqual(sides);
  const first = encodings.filter((encoding) => encoding.side === sides[0]);
  expect(first.map(({ quality }) => quality)).toEqual([
    0.85, 0.8, 0.75, 0.7, 0.65, 0.6, 0.55, 0.5, 0.45, 0.4,
  ]);
});
