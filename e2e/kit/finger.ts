import type { Page } from 'playwright-core';

interface Point {
  x: number;
  y: number;
}

/** Drags a finger across the screen. */
export async function drawFinger(page: Page, start: Point, end: Point, whileHeld?: () => Promise<void>) {
  const touch = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints });
  await send('touchStart', [start]);
  for (const part of [0.2, 0.4, 0.6, 0.8, 1]) {
    const point = { x: start.x + part * (end.x - start.x), y: start.y + part * (end.y - start.y) };
    await send('touchMove', [point]);
  }
  await whileHeld?.();
  await send('touchEnd', []);
  await touch.detach();
}
