/*
 * Draws a bot's reply in the admin's board editor with a real mouse, then writes to a bot from a
 * player's phone and waits for that reply. The server, the browser and the admin's page are opened
 * once and shared, so the second test starts from the page and the stored board which the first
 * one leaves. Questions of the page are browser dialogs, so each answer is prepared before the
 * step that raises the question.
 */
import type { Dialog, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';

let browser: Browser;
let server: TestServer;
let staff: TestPlayer;
let desk: Phone;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startTestServer()]);
  staff = await signIn(server, '+989351130001', 'مدیر');
  server.give(staff, { role: 'admin' });
  // Without a delay the bot answers at once, and the wait for its words does not depend on a
  // random pause.
  await staff.call('PATCH', '/admin/ai-settings', { replyDelayMinSeconds: 0, replyDelayMaxSeconds: 0 });
  desk = await openAs(browser, server, staff, '/panel', { viewport: { width: 1280, height: 800 } });
  await desk.page.getByRole('navigation').first().getByRole('button', { name: 'Bots', exact: true }).click();
});
afterAll(async () => {
  await desk?.close();
  await browser?.close();
  await server?.close();
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Handles the next question of the page, and returns its text. */
const answerNext = (page: Page, answer: (question: Dialog) => Promise<void>) =>
  new Promise<string>((resolve) => {
    // The listener has to be in place before the dialog opens, because Playwright dismisses a
    // dialog that nobody listens for.
    page.once('dialog', (question) => {
      answer(question);
      resolve(question.message());
    });
  });

test('a bot behaves as staff have drawn it', async () => {
  const sara = await signIn(server, '+989351130002', 'سارا');
  const game = server.context.store.games.first('slug', 'tic_tac_toe');
  const { page } = desk;
  await button(page, 'ai board').click();
  const status = page.getByRole('status');
  await status.getByText('ذخیره شده').waitFor();

  void answerNext(page, (question) => question.accept('قصه‌ها'));
  await button(page, 'بورد جدید').click();
  await button(page, 'پیام').click();
  await page.getByLabel('الگوها').fill('قصه');
  // A line pulled out of the output and dropped on empty ground opens a menu with the kinds of the
  // next node.
  const output = await page.locator('.react-flow__handle.source').boundingBox();
  if (!output) throw new Error('The new node has no output');
  await page.mouse.move(output.x + output.width / 2, output.y + output.height / 2);
  await page.mouse.down();
  await page.mouse.move(output.x + 100, output.y + 80, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('menuitem', { name: 'بگو' }).click();
  await page.getByLabel('متن', { exact: true }).fill('یکی بود، یکی نبود');

  const question = answerNext(page, (asked) => asked.dismiss());
  // Going back inside the page fits a question that is dismissed: no navigation has to follow, as
  // page.goBack() would expect.
  await page.evaluate(() => history.back());
  expect(await question).toContain('خارج می‌شوید؟');
  await status.getByText('ذخیره‌نشده').waitFor();
  await button(page, 'ذخیره').click();
  await status.getByText('ذخیره شده').waitFor();
  // No answer is prepared this time, since a saved board is left without a question.
  await page.evaluate(() => history.back());
  await page.waitForURL('**/panel');

  const { body: room } = await sara.call<{ id: string }>('POST', `/games/${game?.id}/rooms`);
  const phone = await openAs(browser, server, sara, `/rooms/${room.id}`);
  // The second member is the bot; the text is written only when there is somebody to answer it.
  await expect.poll(() => server.context.store.rooms.get(room.id)?.members.length).toBe(2);
  // The pattern is only one word of this sentence, so it has to match inside a longer text.
  await phone.page.getByPlaceholder('یه چیزی بنویس').fill('یه قصه بگو');
  await phone.page.getByRole('button', { name: 'ارسال' }).click();
  await phone.page.getByText('یکی بود، یکی نبود').first().waitFor();
  await phone.close();
});

test('a document that was never received is not replaced without a question', async () => {
  const { body: stored } = await staff.call<{ nodes: unknown[] }>('GET', '/admin/bot-flow');
  const { page } = desk;
  await button(page, 'ai board').click();
  await button(page, 'بازگشت').click();
  // Only the next request gets the empty body. A save after it would reach the server and show up
  // in the last comparison.
  await page.route('**/api/admin/bot-flow', (route) => route.fulfill({ body: '' }), { times: 1 });
  await button(page, 'ai board').click();
  await page.getByRole('status').getByText('دریافت بورد ناموفق بود').waitFor();
  const question = answerNext(page, (asked) => asked.dismiss());
  await button(page, 'ذخیره').click();
  expect(await question).toContain('ادامه می‌دهید؟');
  expect((await staff.call('GET', '/admin/bot-flow')).body).toEqual(stored);
});
