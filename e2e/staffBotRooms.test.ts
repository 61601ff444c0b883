/*
 * Works the staff panel in one browser page and checks the outcome in the server's store and on a
 * player's phone. Server, browser and the admin's open panel are made once and shared by both
 * tests, so what the first one saves is still in force in the second. The second follows a
 * schedule from its creation in the panel, through a room in which the player meets a bot, to its
 * deletion.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';

let browser: Browser;
let server: TestServer;
let staff: TestPlayer;
let panel: Phone;

const readAiSettings = () => server.context.store.aiSettings.get('ai');

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startTestServer()]);
  staff = await signIn(server, '+989351120001', 'مدیر');
  // The role has to be there before the page opens, because the panel is open to staff only.
  server.give(staff, { role: 'admin' });
  // The second seat stays free for the player, however slow the machine is.
  const bots = { ...botDefaults, joinAfterEmptySeconds: 600 };
  server.context.store.playSettings.put({ id: 'play', freeDailyGameLimit: 10, bots });
  panel = await openAs(browser, server, staff, '/panel');
  // Playwright dismisses a dialog that nobody listens for, which would cancel the deletion of the
  // schedule below.
  panel.page.on('dialog', (question) => question.accept());
});
afterAll(async () => {
  await panel?.close();
  await browser?.close();
  await server?.close();
});

const openTab = (page: Page, name: string) =>
  page.getByRole('navigation').first().getByRole('button', { name, exact: true }).click();

test('the AI settings cannot lose their key, and can be tested', async () => {
  const apiKey = 'sk-a-long-secret-key';
  await staff.call('PATCH', '/admin/ai-settings', { apiKey });
  const { page, expectedErrors } = panel;
  expectedErrors.push(/503/);
  const isSettings = (url: URL) => url.pathname === '/api/admin/ai-settings';
  // Only the first request gets the faked 503, later ones reach the server. The test presses
  // nothing to ask again, so the form must recover by itself before it can be filled.
  await page.route(
    isSettings,
    (route) => route.fulfill({ status: 503, json: { message: 'در دسترس نیست' } }),
    {
      times: 1,
    },
  );
  await openTab(page, 'AI');
  await page.getByRole('alert').getByText('در دسترس نیست').waitFor();
  await page.getByLabel('حداقل تأخیر اولیه').fill('0');
  await page.getByLabel('حداکثر تأخیر اولیه').fill('0');
  await page.getByRole('button', { name: 'ذخیره' }).click();
  await page.getByText('تنظیمات AvalAI ذخیره شد').waitFor();
  // The field shows eight dots and the last four characters of the key. Saving the form with that
  // mask in it must leave the whole key in the store.
  expect(readAiSettings()).toMatchObject({ apiKey, replyDelayMaxSeconds: 0 });
  expect(await page.getByLabel('کلید API').inputValue()).toBe('••••••••-key');
  await page.getByRole('button', { name: 'تست API' }).click();
  await page.getByText('اتصال برقرار است').waitFor();
});

test('rooms that staff schedule appear on a phone, whose player chats and plays with a bot', async () => {
  const sara = await signIn(server, '+989351120002', 'سارا');
  const game = server.context.store.games.first('slug', 'tic_tac_toe');
  // Without a behaviour graph the bots answer by the AI settings alone.
  await staff.call('PUT', '/admin/bot-flow', emptyFlow);
  const phone = await openAs(browser, server, sara, `/games/${game?.id}/rooms`);
  // Seeing the empty list first proves that the rooms appear on a page that was already open,
  // without a reload.
  await phone.page.getByText('هنوز اتاقی وجود ندارد').waitFor();

  await openTab(panel.page, 'Bots');
  await panel.page.getByRole('button', { name: 'اتاق‌های فیک' }).click();
  await panel.page.getByRole('button', { name: 'افزودن بازه زمانی' }).click();
  const dialog = panel.page.getByRole('dialog');
  await dialog.getByLabel('حداکثر اتاق').fill('2');
  await dialog.getByRole('combobox').selectOption({ value: game?.id ?? '' });
  await dialog.getByRole('button', { name: 'ثبت بازه' }).click();
  await panel.page.getByRole('button', { name: 'ویرایش بازه Tic Tac Toe' }).waitFor();

  const rooms = phone.page.getByRole('listitem').getByRole('button');
  // The schedule allows two rooms, so the second one, at index 1, is awaited.
  await rooms.nth(1).waitFor();
  await rooms.first().click();
  await phone.page.getByPlaceholder('یه چیزی بنویس').fill('سلام');
  await phone.page.getByRole('button', { name: 'ارسال' }).click();
  // The player's own message has neither an exclamation mark nor a comma after the greeting, so
  // the pattern cannot take it for the bot's answer.
  await phone.page
    .getByText(/^(سلام!|سلام،|درود)/)
    .first()
    .waitFor();
  await phone.page.getByRole('button', { name: 'من آماده‌ام!' }).click();
  await phone.page.waitForURL('**/game');

  await panel.page.getByRole('button', { name: 'ویرایش بازه Tic Tac Toe' }).click();
  await dialog.getByRole('button', { name: 'حذف' }).click();
  await panel.page.getByText('هنوز بازه‌ای برای نمایش وجود ندارد.').waitFor();
  // Only the room that the player has entered is left.
  expect([...server.context.store.rooms.all()].map(({ members }) => members.length)).toEqual([2]);
  await phone.close();
});
