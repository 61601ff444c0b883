/*
 * Changes shop, games and castle in an administrator's panel and checks that a player's open app
 * follows, and that the server charges no price other than the one shown. The panel page is shared
 * by both tests, so the first must leave the shop tab as the second expects it. Gems and castle
 * level are read from the server's store, not from the screen.
 */
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { endReveal } from './kit/itemReveal.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let staff: Phone;
let player: TestPlayer;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  player = await signIn(server, '+989351120001', 'آرش');
  const admin = await signIn(server, '+989351120002', 'مدیر');
  server.give(admin, { role: 'admin' });
  staff = await openAs(browser, server, admin, '/panel');
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/** The app's own navigation also has a shop. */
const tabs = () => staff.page.getByRole('navigation').filter({ hasText: 'Castle' });
const openTab = (name: string) => tabs().getByRole('button', { name, exact: true }).click();

/**
 * The dialog closes when the save is through, so whoever awaits this can count on the change being
 * in force.
 */
async function save() {
  const dialog = staff.page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'ذخیره' }).click();
  await dialog.waitFor({ state: 'detached' });
}

/**
 * Works only for a menu with a single entry, since Playwright refuses to click when several
 * elements match.
 */
async function openMenu(name: string) {
  await staff.page.getByRole('button', { name, exact: true }).click();
  await staff.page.getByRole('menuitem').click();
}

const gemsOf = () => server.context.store.users.get(player.id)?.gem;
const cardOf = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name });

test('the shop picture of a chess set is exported as the PNG that it was made from', async () => {
  const { page } = staff;
  await openTab('Shop');
  await page.getByRole('button', { name: 'پیش‌نمایش شاپ' }).click();
  await page.getByRole('button', { name: 'انتخاب آیتم پیش‌نمایش' }).click();
  await page.getByRole('button', { name: 'chess_skin_marble.png' }).click();
  // The download is awaited together with the click, because it may start before a later wait
  // could notice it.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('link', { name: 'ذخیره PNG' }).click(),
  ]);
  // The path is relative, so the tests have to be run from the project's root folder.
  const made = readFileSync('src/assets/shop/chess/marble.png');
  expect(readFileSync(await download.path()).equals(made)).toBe(true);
  // Leaves the preview, as the next test looks for the menu of an item on this same page.
  await page.getByRole('button', { name: 'آیتم‌ها', exact: true }).click();
});

test('a player sees what an administrator changes, and pays no price that he has not seen', async () => {
  server.give(player, { gem: 900 });
  const phone = await openAs(browser, server, player, '/shop');
  const { page } = phone;
  phone.expectedErrors.push(/409/);

  await cardOf(page, 'ملوان').getByRole('button').click();
  const purchase = page.getByRole('dialog', { name: 'تأیید خرید آیتم' });
  // The player must have the old price of 220 before him when the administrator raises it to 300
  // below.
  await purchase.getByText('220', { exact: true }).waitFor();
  await openTab('Shop');
  await openMenu('منوی ملوان');
  await staff.page.getByLabel('قیمت (جم)').fill('300');
  await save();
  // This purchase still offers 220, so the server refuses it with a 409. The player keeps his 900
  // gems and sees the new price; only the second press pays, and leaves 900 - 300 = 600.
  await purchase.getByRole('button', { name: 'خرید' }).click();
  await page.getByText('قیمت این آیتم تغییر کرده و اکنون 300 جم است.').waitFor();
  await purchase.getByText('300', { exact: true }).waitFor();
  expect(gemsOf()).toBe(900);
  await purchase.getByRole('button', { name: 'خرید' }).click();
  await expect.poll(gemsOf).toBe(600);
  await endReveal(page, 'ملوان');

  await openTab('Games');
  await staff.page.getByRole('button', { name: 'تنظیمات Chess' }).click();
  await staff.page.getByLabel('وضعیت').selectOption('غیر فعال');
  await save();
  await openTab('Castle');
  await openMenu('منوی سطح 2');
  const remove = staff.page.getByRole('button', { name: /^حذف/ });
  // Each removal shortens the list, so the first button is taken until none is left. Going by
  // index would skip entries.
  while ((await remove.count()) > 0) await remove.first().click();
  await save();

  await goTo(page, '/games/list');
  await cardOf(page, 'Chess').getByText('غیر فعال').waitFor();
  expect(await cardOf(page, 'Chess').getByRole('button').count()).toBe(0);
  await goTo(page, '/games');
  await page.getByRole('button', { name: 'سطح قلعه 1' }).click();
  await page.getByRole('button', { name: 'ارتقا', exact: true }).click();
  // The click returns before the server has stored the upgrade, hence the polling.
  await expect.poll(() => server.context.store.users.get(player.id)?.castleLevel).toBe(2);

  await phone.close();
  await staff.close();
});
