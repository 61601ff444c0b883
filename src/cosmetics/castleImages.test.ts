/*
 * Checks how levels and remaining seconds pick a picture, chiefly at the edges: levels outside the
 * list, an almost empty miner and a wait far longer than the fill time.
 */
import { expect, test } from 'vitest';
import { mediaUrl } from '#media/mediaUrl.ts';
import { castleImageForLevel, minerImage } from './castleImages.ts';

test('a level without a castle of its own shows the nearest one', () => {
  expect(castleImageForLevel(0)).toBe(castleImageForLevel(1));
  expect(castleImageForLevel(7)).toBe(castleImageForLevel(4));
  expect(castleImageForLevel(4)).not.toBe(castleImageForLevel(3));
});

// With 50 s to fill, 45 s left is 10% full and so empty; 3000 s gives a negative fill, which is
// empty too.
test.each([
  ['xp', 1, 0, 'src/assets/castle/xp-miner-1-full.png'],
  ['xp', 1, 45, 'src/assets/castle/xp-miner-1-empty.png'],
  ['xp', 2, 3000, 'src/assets/castle/xp-miner-2-empty.png'],
  ['gem', 1, 15, 'src/assets/castle/gem-miner-1-half.png'],
  ['gem', 2, 29, 'src/assets/castle/gem-miner-2.png'],
] as const)('%s miner of level %d with %d s left', (type, level, secondsLeft, source) => {
  expect(minerImage(type, level, secondsLeft)).toBe(mediaUrl(source));
});

test('levels 0 and 3 have no miner', () => {
  expect([minerImage('xp', 0, 0), minerImage('gem', 3, 0)]).toEqual([null, null]);
});
