/*
 * Pins the pure helpers of picture compression: the order of encodings, the fitted chat size and
 * the file name.
 */
import { expect, test } from 'vitest';
import { fitChatImageSize } from './compressChatImage.ts';
import { jpegFileName, listEncodings } from './compressPicture.ts';

// Each side is 0.85 times the one before, rounded down: 1080, 918, 780. The last falls below 480,
// because the loop checks a side before it shrinks it.
test.each([
  [1920, [1920, 1632, 1387, 1178, 1001, 850, 722, 613, 521, 442]],
  [1080, [1080, 918, 780, 663, 563, 478]],
])('a picture of %i pixels loses quality first, then size', (side, sides) => {
  const encodings = listEncodings(side);
  expect([...new Set(encodings.map((encoding) => encoding.side))]).toEqual(sides);
  const first = encodings.filter((encoding) => encoding.side === side);
  expect(first.map(({ quality }) => quality)).toEqual([
    0.85, 0.8, 0.75, 0.7, 0.65, 0.6, 0.55, 0.5, 0.45, 0.4,
  ]);
});

// The 1 by 9000 picture would round to a width of 0; the helper's minimum keeps 1.
test.each([
  [
    { width: 6000, height: 4000 },
    { width: 1920, height: 1280 },
  ],
  [
    { width: 1, height: 9000 },
    { width: 1, height: 1920 },
  ],
  [
    { width: 800, height: 600 },
    { width: 800, height: 600 },
  ],
])('%o fits as %o', (size, fitted) => {
  expect(fitChatImageSize(size, 1920)).toEqual(fitted);
});

test.each([
  ['عکس.سفر.png', 'عکس.سفر.jpg'],
  ['photo', 'photo.jpg'],
  ['.png', 'image.jpg'],
])('%s becomes %s', (name, expected) => {
  expect(jpegFileName(name, 'image')).toBe(expected);
});
