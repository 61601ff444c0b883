/*
 * Checks how far a zoomed picture can be moved, in both directions and on both axes.
 */
import { expect, test } from 'vitest';
import { keepInBox } from './pictureArea.ts';

const box = { width: 400, height: 800 };

// In the first row the picture fits at 400 × 200 and doubles to 800 × 400: 200 pixels of play on
// either side, none vertically.
test.each([
  ['a wide picture has no room above and below', { width: 200, height: 100 }, 2, { x: 200, y: 0 }],
  ['a tall one none beside it', { width: 10, height: 80 }, 2, { x: 0, y: 400 }],
  ['one that fills the screen moves both ways', { width: 400, height: 800 }, 3, { x: 400, y: 800 }],
  ['nothing moves without zoom', { width: 400, height: 800 }, 1, { x: 0, y: 0 }],
])('%s', (_, picture, zoom, { x, y }) => {
  const keep = (direction: number) => {
    // Far beyond the limits in the table, so the result is the limit itself.
    const wanted = { x: 5000 * direction, y: 5000 * direction };
    const kept = keepInBox(wanted, box, picture, zoom);
    return [kept.x * direction, kept.y * direction].map(Math.abs);
  };
  expect([keep(1), keep(-1)]).toEqual([
    [x, y],
    [x, y],
  ]);
  expect(keepInBox({ x: x / 2, y: y / 2 }, box, picture, zoom)).toEqual({ x: x / 2, y: y / 2 });
});
