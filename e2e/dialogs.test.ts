/*
 * Opens dialogs of the games page and of a room by keyboard, and checks the name, the language and
 * the path of the focus: into the dialog, and back to its button after Escape. One player, one
 * room and one page serve all rows of the table, so each row has to close its dialog before the
 * next one begins.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { GameListItem } from '#rules/records/progression.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let player: TestPlayer;
let phone: Phone;
let page: Page;
let roomPath = '';

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '09127771000', 'آرش');
  const games = (await player.call<GameListItem[]>('GET', '/games')).body;
  const chess = games.find(({ slug }) => slug === 'chess');
  // The room is made through the API, as its page is only needed as a place with buttons.
  const room = (await player.call<RoomRecord>('POST', `/games/${chess?.id}/rooms`)).body;
  phone = await openAs(browser, server, player, '/games');
  page = phone.page;
  roomPath = `/rooms/${room.id}`;
});
afterAll(async () => {
  await phone?.close();
  await browser?.close();
  await server?.close();
});

/** Every dialog that a button of these pages opens, with its accessible name. */
test.each([
  ['/games', 'تنظیمات', /تنظیمات/],
  ['/games', 'نتایج اخیر بازی‌ها', /تاریخچه/],
  ['/games', 'آمار بازی‌ها', /آمار/],
  ['/games', 'اعلان‌ها', /اعلان/],
  ['/games', 'جدول امتیازات', /امتیاز/],
  ['/games', 'ارتقای قلعه', /قلعه/],
  ['room', 'Friends', 'دعوت دوستان'],
  ['room', 'آیتم‌های بازی', /آیتم/],
  ['room', 'Settings', 'تنظیمات اتاق'],
])('on %s, "%s" opens a named dialog that Escape closes', async (place, button, name) => {
  // The table is built before the room exists, so its rows say "room" in place of the path.
  const path = place === 'room' ? roomPath : place;
  // Rows for the same page follow each other without loading it again, so a dialog also has to
  // open after others have closed.
  if (new URL(page.url()).pathname !== path) await goTo(page, path);
  const opener = page.getByRole('button', { name: button, exact: true }).first();
  // The button needs the focus before the dialog opens, or there would be nothing to give it back
  // to.
  await opener.focus();
  await page.keyboard.press('Enter');
  const dialog = page.getByRole('dialog', { name });
  await dialog.waitFor();
  const holdsFocus = () => dialog.evaluate((element) => element.contains(document.activeElement));
  // The focus may arrive a moment after the dialog is visible, so it is asked for repeatedly.
  await expect.poll(holdsFocus).toBe(true);
  // The nearest element with a language decides how a screen reader pronounces the dialog, even
  // where the button has an English name.
  expect(await dialog.evaluate((element) => element.closest<HTMLElement>('[lang]')?.lang)).toBe('fa');
  await page.keyboard.press('Escape');
  // Without a name this waits until no dialog at all is left in the page.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => opener.evaluate((element) => element === document.activeElement)).toBe(true);
});
