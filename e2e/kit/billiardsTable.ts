import type { Page } from 'playwright-core';
import type { BilliardsBall } from '#rules/billiards/billiards.ts';
import { drawFinger } from './finger.ts';

/** The table with its rails, in table units. */
const outer = { left: 38, top: 36, width: 356, height: 632 };

/** Where a point of the table is on the screen. */
async function pointOnTable(page: Page, x: number, y: number) {
  const box = await page.locator('.billiards-balls').boundingBox();
  if (!box) throw new Error('There is no billiards table');
  return {
    x: box.x + (box.width * (x + outer.left)) / outer.width,
    y: box.y + (box.height * (y + outer.top)) / outer.height,
  };
}

/** Pulls a finger from the middle of the table, against the direction of the shot. */
export async function pullCue(page: Page, angle: number, distance: number, whileHeld?: () => Promise<void>) {
  const start = await pointOnTable(page, 140, 300);
  const end = await pointOnTable(page, 140 - distance * Math.cos(angle), 300 - distance * Math.sin(angle));
  await drawFinger(page, start, end, whileHeld);
}

/** Whether the phone shows balls at these places: only balls are opaque on the canvas. */
export const showsBalls = (page: Page, balls: readonly BilliardsBall[]) =>
  page.evaluate(
    ({ places, left, top }) => {
      const canvas = document.querySelector<HTMLCanvasElement>('.billiards-balls');
      const pixels = canvas?.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height);
      return places.every(({ x, y }) =>
        [
          [-7.5, 0],
          [7.5, 0],
          [0, -7.5],
          [0, 7.5],
        ].every(([right = 0, down = 0]) => {
          const column = Math.round(2 * (x + right + left));
          const row = Math.round(2 * (y + down + top));
          return pixels?.data[4 * (row * pixels.width + column) + 3] === 255;
        }),
      );
    },
    { places: balls.map(({ x, y }) => ({ x, y })), ...outer },
  );
