import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Phone } from './kit/browser.ts';
import { type Point, putHand } from './kit/finger.ts';
import { prepareGallery } from './kit/gallery.ts';

const gallery = prepareGallery();
let phone: Phone;
let page: Page;
let hand: Awaited<ReturnType<typeof putHand>>;
/** Places outside the dialog, where a tap closes it: over the button that opens it, and over a joystick. */
let opener: Point;
let stick: Point;

async function middleOf(element: Locator): Promise<Point> {
  const box = await element.boundingBox();
  if (!box) throw new Error('Not shown');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

const dialog = () => page.getByRole('dialog', { name: 'گزارش کاربر' });
const joystick = () => page.getByRole('group', { name: 'جویاستیک' });
const readKnob = () =>
  joystick().evaluate((pad) => pad.querySelector<HTMLElement>('[style]')?.style.transform ?? '');

beforeAll(async () => {
  phone = await gallery.openPhone();
  page = phone.page;
  await page.clock.install();
  await page.goto(gallery.addressOf('dialog'));
  opener = await middleOf(page.getByRole('button', { name: 'باز کن' }));
  stick = await middleOf(joystick());
  hand = await putHand(page);
  // The time between two taps must not depend on the machine.
  await page.clock.pauseAt(Date.now() + 60_000);
});
afterAll(() => phone?.close());

/** Closes the dialog by a tap beside it; a fifth of a second later it has left the screen. */
async function closeAt(place: Point) {
  await dialog().waitFor();
  await hand.tap(place);
  await page.clock.runFor(200);
  await dialog().waitFor({ state: 'detached' });
}

test('taps on what a dialog has uncovered count 0.4 s later, however many came before', async () => {
  await closeAt(opener);
  await hand.tap(opener);
  await page.clock.runFor(100);
  await hand.tap(opener);
  await hand.press(opener);
  await page.clock.runFor(100);
  await hand.lift();
  await page.clock.runFor(1);
  expect(await dialog().count()).toBe(0);
  await hand.tap(opener);
  await dialog().waitFor();
});

test('a thumb that is put on a joystick too soon steers all the same, once it moves or stays', async () => {
  await closeAt(stick);
  await hand.press(stick);
  expect(await readKnob()).toBe('');
  await hand.move({ x: stick.x, y: stick.y - 20 });
  await hand.move({ x: stick.x, y: stick.y - 33 });
  await expect.poll(readKnob).toBe('translate3d(0px, -33px, 0px)');
  await hand.lift();
  await expect.poll(readKnob).toBe('translate3d(0px, 0px, 0px)');

  await page.clock.runFor(1000);
  // By the real clock: for a moment after a flick Chromium makes no click of a tap.
  await page.waitForTimeout(1000);
  await hand.tap(opener);
  await closeAt(stick);
  await hand.press({ x: stick.x + 22, y: stick.y });
  await page.clock.runFor(200);
  await expect.poll(readKnob).toBe('translate3d(22px, 0px, 0px)');
  await hand.lift();
  await expect.poll(readKnob).toBe('translate3d(0px, 0px, 0px)');
});

test('two quick taps open a menu, and only one of them chooses from it', async () => {
  await page.goto(gallery.addressOf('bars'));
  const button = await middleOf(page.getByRole('button', { name: 'منو' }));
  const menu = page.getByRole('menu');
  await hand.tap(button);
  await hand.tap(button);
  await menu.waitFor();
  await page.clock.runFor(400);
  await hand.tap(button);
  await menu.waitFor({ state: 'detached' });
});
