/*
 * Checks the places of the tip and the hand on a page of fixed size, including targets too close
 * to an edge.
 */
import { expect, it } from 'vitest';
import { placeHand, placeTip, type TargetRect } from './spotlightPlace.ts';

const phone = { width: 390, height: 844 };

function hole(left: number, top: number, width: number, height: number): TargetRect {
  return { left, top, width, height, right: left + width, bottom: top + height };
}

// A `bottom` counts from the page's lower edge: 844 - 600 + 14 = 258, and with a lift 844 - 650 +
// 14 + 72 = 280.
it.each([
  ['stands over a button low on the page', hole(75, 600, 240, 80), 60, 0, { left: 19, bottom: 258 }],
  ['is lifted out of the way of the hand', hole(300, 650, 84, 84), 60, 72, { left: 26, bottom: 280 }],
  ['goes below where a high tip has no room', hole(8, 100, 374, 500), 90, 0, { left: 19, top: 614 }],
  ['goes below a target under the header', hole(8, 80, 374, 500), 40, 0, { left: 19, top: 594 }],
])('the tip %s', (_, target, tipHeight, lift, place) => {
  expect(placeTip(target, phone, tipHeight, lift)).toMatchObject(place);
});

it('keeps the hand on the page', () => {
  // Unlimited, the hand would be at left 364 and top -76.
  expect(placeHand(hole(300, 20, 84, 84), phone, false)).toEqual({ left: 262, top: 8 });
  expect(placeHand(hole(10, 300, 84, 84), phone, true)).toEqual({ left: 8, top: 212 });
});
