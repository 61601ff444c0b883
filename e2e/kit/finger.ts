import type { Page } from 'playwright-core';

export interface Point {
  x: number;
  y: number;
}

/** The fingers on a phone's screen, each with its number. */
export async function putHand(page: Page) {
  const touch = await page.context().newCDPSession(page);
  const down = new Map<number, Point>();
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', points = down) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [...points].map(([id, point]) => ({ ...point, id })),
    });
  const press = (point: Point, finger = 0) => {
    down.set(finger, point);
    return send('touchStart');
  };
  const lift = (finger = 0) => {
    const lifted = new Map([...down].filter(([id]) => id === finger));
    down.delete(finger);
    // The last finger ends the sequence.
    return send('touchEnd', down.size > 0 ? lifted : down);
  };
  return {
    press,
    move(point: Point, finger = 0) {
      down.set(finger, point);
      return send('touchMove');
    },
    lift,
    /** Sends both at once: a busy machine would make a long press of a tap, and no click would follow. */
    tap: (point: Point, finger = 0) => Promise.all([press(point, finger), lift(finger)]),
    takeAway: () => touch.detach(),
  };
}

/** Taps a place twice, as fast as nobody can, so that a busy machine makes no pause between the taps. */
export async function tapTwice(page: Page, place: Point) {
  const hand = await putHand(page);
  await Promise.all([hand.press(place), hand.lift(), hand.press(place), hand.lift()]);
  await hand.takeAway();
}

/** Drags a finger across the screen. */
export async function drawFinger(page: Page, start: Point, end: Point, whileHeld?: () => Promise<void>) {
  const hand = await putHand(page);
  await hand.press(start);
  for (const part of [0.2, 0.4, 0.6, 0.8, 1]) {
    await hand.move({ x: start.x + part * (end.x - start.x), y: start.y + part * (end.y - start.y) });
  }
  await whileHeld?.();
  await hand.lift();
  await hand.takeAway();
}
