import type { Page, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ServerProcess } from '#server/serverProcess.ts';
import { type Browser, openPhone, shareBrowser, signInOnPage } from './kit/browser.ts';

let browser: Browser;
let server: ServerProcess;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), ServerProcess.start()]);
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** Touches the centre of the highlighted control. */
async function touchAtHole(page: Page) {
  const box = await page.locator('.tutorial-hole').boundingBox();
  if (!box) throw new Error('Nothing is pointed at');
  await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2);
}

it('leads a new player from START into a first match, once', async () => {
  const phone = await openPhone(browser, server.url);
  const { page } = phone;
  const tip = (text: string | RegExp) => page.getByRole('status').getByText(text);
  const path = () => new URL(page.url()).pathname;
  await signInOnPage(page, server, '09121234567');

  await tip(/روی گزینه START بزن/).waitFor();
  await page.getByRole('button', { name: 'تنظیمات' }).click({ force: true });
  expect(await page.getByRole('dialog').count()).toBe(0);
  await touchAtHole(page);

  await tip('یکی از بازی‌ها را انتخاب کن').waitFor();
  await page.getByRole('button', { name: /Tic Tac Toe/ }).click();
  await tip(/لیست اتاق‌هایی که بقیه/).waitFor();
  await touchAtHole(page);
  await tip(/روی \+ بزن/).waitFor();
  // A failed step must not block the page; the next page tries again.
  const rooms = '**/api/games/*/rooms';
  phone.expectedErrors.push(/409|createRoom failed/);
  const refuse = (route: Route) =>
    route.request().method() === 'POST'
      ? route.fulfill({ status: 409, json: { message: 'این بازی در دسترس نیست.' } })
      : route.continue();
  await page.route(rooms, refuse);
  await touchAtHole(page);
  await page.locator('.tutorial-darkness').waitFor({ state: 'detached' });
  await page.unroute(rooms, refuse);
  await page.goBack();
  await page.getByRole('button', { name: /Tic Tac Toe/ }).click();
  await tip(/لیست اتاق‌هایی که بقیه/).waitFor();
  await touchAtHole(page);
  await tip(/روی \+ بزن/).waitFor();
  await touchAtHole(page);
  await page.waitForURL('**/rooms/*-*');

  const hint = page.getByRole('dialog', { name: 'آموزش' });
  await hint.getByText('منتظر بمانید تا بازیکنان وارد اتاق شوند').waitFor();
  // A bot joins and becomes ready.
  await tip(/روی Start بزن/).waitFor();
  expect(await hint.count()).toBe(0);
  await touchAtHole(page);
  await expect.poll(path).toMatch(/\/game$/);

  // The match waits until he has read how the game is played.
  const rules = page.getByRole('dialog', { name: /آموزش دوز/ });
  await rules.waitFor();
  const waiting = page.getByText('در حال آماده‌سازی بازی');
  await waiting.waitFor();
  for (const text of ['مرحله بعد', 'مرحله بعد', 'پایان آموزش']) {
    await rules.getByRole('button', { name: text }).click();
  }
  await waiting.waitFor({ state: 'detached' });
  expect(await rules.count()).toBe(0);

  // The user's record is loaded again after a jump of the device's clock, as it is every 45 seconds.
  const answer = page.waitForResponse('**/api/auth/me');
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 5000;
  });
  expect(await (await answer).json()).toMatchObject({ hasCompletedAppTutorial: true });

  // The room is deleted with its only person, and the page must not request it again.
  await page.getByRole('button', { name: 'منوی بازی' }).click();
  await page.getByRole('menuitem', { name: 'کنسل بازی' }).click();
  const membership = page.waitForResponse('**/api/rooms/current-membership');
  await page.getByRole('dialog', { name: 'خروج از بازی' }).getByRole('button').last().click();
  await expect.poll(path).toBe('/games');
  await membership;
  await phone.close();
});
