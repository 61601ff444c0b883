/*
 * An admin enters a bot's account from the leaderboard and must get back to the panel while the
 * app is locked down and the bot itself is restricted. Records are changed directly on the server,
 * whereas entering and leaving go through the page. The restriction comes only after the admin has
 * entered, so the reload meets it as the bot.
 */
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { launchBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), startServerWithoutBots()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it('leads staff back from a bot, though the app is closed and the bot restricted', async () => {
  const admin = await signIn(server, '+989121234567', 'مدیر');
  const bot = server.context.store.users.first('role', 'bot');
  if (!bot) throw new Error('The server has no bots');
  server.give(admin, { role: 'admin' });
  server.give(bot, { xp: 1_000_000, fullName: 'ربات نمونه' });
  await admin.call('PATCH', '/admin/lockdown', { enabled: true, message: 'بسته‌ایم' });

  const phone = await openAs(browser, server, admin, '/games');
  const { page } = phone;
  // Playwright dismisses dialogs that have no listener, which would answer a confirmation with no.
  page.on('dialog', (question) => question.accept());
  await page.getByRole('button', { name: 'جدول امتیازات' }).click();
  await page
    .getByRole('button', { name: /ربات نمونه/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'وارد شدن به اکانت' }).click();
  // A locator searches again at each use, so this one still works after the reload.
  const wayBack = page.getByRole('button', { name: 'بازگشت به پنل' });
  await wayBack.waitFor();
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  server.give(bot, { timeoutUntil: new Date(Date.now() + 3_600_000).toISOString() });
  await page.reload();
  const gate = page.getByRole('dialog', { name: 'دسترسی محدود شده' });
  await gate.waitFor();
  // The gate is a dialog over the page, so the way back must also be reachable by keyboard: the
  // first Tab has to land on it.
  await page.keyboard.press('Tab');
  expect(await wayBack.evaluate((button) => button === document.activeElement)).toBe(true);
  await wayBack.click();
  await gate.waitFor({ state: 'detached' });
  await page.waitForURL('**/panel');
  await phone.close();
});
