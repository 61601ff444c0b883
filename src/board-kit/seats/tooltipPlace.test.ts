/*
 * Checks the side and position chosen for a bubble beside a 56 px square anchor in a phone-sized
 * viewport.
 */
import { expect, it } from 'vitest';
import { placeTooltip, type TooltipSide } from './tooltipPlace.ts';

const viewport = { width: 390, height: 844 };
const anchorAt = (left: number, top: number) => ({ left, top, right: left + 56, bottom: top + 56 });

// Each row gives the allowed sides, the preferred one, the bubble's size, the anchor's left and
// top, and the expected fields. In the first, top is 300 - 14 - 40 = 246 and left is (150 + 206 -
// 100) / 2 = 128. Near the top, 30 - 40 - 14 - 8 leaves -32, so the bubble goes below.
it.each<[string, TooltipSide[], TooltipSide | undefined, number[], [number, number], object]>([
  [
    'the preferred side',
    ['bottom', 'top'],
    'top',
    [100, 40],
    [150, 300],
    { side: 'top', top: 246, left: 128 },
  ],
  ['below near the top', ['top', 'bottom'], 'top', [100, 40], [150, 30], { side: 'bottom', top: 100 }],
  [
    'the roomiest side',
    ['left', 'right'],
    undefined,
    [100, 40],
    [20, 300],
    { side: 'right', left: 90, top: 308 },
  ],
  ['inside the window', ['top'], undefined, [100, 40], [0, 300], { left: 8 }],
  ['from its edge when too wide', ['top'], undefined, [500, 40], [150, 300], { left: 8 }],
  ['without sides like the usual ones', [], undefined, [100, 40], [150, 700], { side: 'top' }],
])('a bubble stands %s', (_case, sides, preferredSide, [width = 0, height = 0], [left, top], expected) => {
  const wishes = { sides, preferredSide, offset: 14, viewportPadding: 8 };
  expect(placeTooltip(anchorAt(left, top), { width, height }, viewport, wishes)).toMatchObject(expected);
});
