/*
 * Lets staff manage stored files and purchases in the panel and compares the result with the store
 * and the disk. Each test signs in its own staff member and closes that page itself, while server,
 * browser and the buyer are shared. The first test is about long lists and filters, the second
 * about an answer that arrives after the user has moved on to another store.
 */
import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let buyer: TestPlayer;

/**
 * The two folders are the stores that the panel can browse, both below the server's data folder.
 */
const fileOf = (folder: 'files' | 'uploads', name: string) =>
  join(server.context.options.dataFolder, folder, name);

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  buyer = await signIn(server, '+989352220001', 'خریدار');
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/**
 * Each caller passes a phone number of its own, so the roles do not mix. The role is given before
 * the page opens, and the caller has to close the phone.
 */
async function openPanel(role: 'admin' | 'observer', phoneNumber: string, path: string): Promise<Phone> {
  const staff = await signIn(server, phoneNumber, 'همکار');
  server.give(staff, { role });
  const phone = await openAs(browser, server, staff, path);
  phone.page.on('dialog', (question) => void question.accept());
  return phone;
}

/**
 * Takes the first match, so a pattern such as the one for .gif names may fit many buttons.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click();

test('an observer pages through pictures, deletes one and filters the purchases', async () => {
  const { context } = server;
  const picture = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');
  // Sixty pictures are ten more than the list shows at once, so it needs a second step.
  for (let index = 0; index < 60; index += 1) await context.uploads.save(picture, 'image', 'chat', buyer.id);
  for (const productKey of ['gems_80', 'gems_260']) {
    await buyer.call('POST', '/payments/create', { productType: 'gems', productKey });
  }
  const [first] = context.store.orders.find('user', buyer.id);
  // The first order, for 80 gems, expires and the one for 260 goes on waiting. The filter for
  // waiting purchases must therefore hide 80 and keep 260.
  if (first) context.store.orders.put({ ...first, status: 'expired' });

  const { page, close, expectedErrors } = await openPanel('observer', '+989352220002', '/observer-panel');
  // Scaling all of them would keep a busy machine from answering the page in time.
  await page.route('**/uploads/image?*', (route) =>
    route.fulfill({ contentType: 'image/gif', body: picture }),
  );
  await press(page, 'FTP Host');
  await press(page, 'chat_upload');
  await page.getByText('عکس و ویدیو (50 از 60)').waitFor();
  await press(page, 'نمایش 10 تای بعدی');
  await page.getByText('عکس و ویدیو (60 از 60)').waitFor();
  // The deleted picture may still have been loading.
  expectedErrors.push(/404 .*\/chat_upload\//);
  await press(page, /\.gif$/);
  await press(page, 'حذف');
  await page.getByText('عکس و ویدیو (59 از 59)').waitFor();
  // Only chat pictures are counted, whatever else the uploads may hold.
  expect([...context.store.uploads.all()].filter(({ purpose }) => purpose === 'chat')).toHaveLength(59);

  await press(page, 'Finance');
  await page.getByText('80 جم').waitFor();
  await press(page, 'فیلتر خریدها');
  await page.getByLabel('نمایش در حال انتظار').check();
  await press(page, 'اعمال فیلتر');
  await page.getByText('80 جم').waitFor({ state: 'detached' });
  await page.getByText('260 جم').waitFor();
  await close();
});

test('a late listing of one store does not lead a deletion into the other', async () => {
  // Both stores get a file of the same name whose content is the name of its folder, so a mix-up
  // shows on the screen and on the disk.
  for (const folder of ['files', 'uploads'] as const) writeFileSync(fileOf(folder, 'notes.txt'), folder);
  const { page, close } = await openPanel('admin', '+989352220003', '/panel');
  // The function given to a promise runs at once, so release is the real resolve before anything
  // can call it.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Listings of the one store are held back until release is called; the other store's listing is
  // not touched and appears first.
  await page.route('**/ftp-browse*', async (route) => {
    await held;
    await route.continue();
  });
  await press(page, 'FTP Host');
  await press(page, 'Server File');
  await page.getByText('notes.txt').waitFor();
  const late = page.waitForResponse('**/ftp-browse*');
  release();
  // Waits for the whole body, so the late listing has reached the page before the file is clicked.
  await (await late).finished();
  await page.getByText('notes.txt').click();
  await page.getByRole('dialog').getByText('files', { exact: true }).waitFor();
  await press(page, 'حذف');
  await page.getByText('این پوشه خالی است.').waitFor();
  // The deletion must have hit the store on display and spared the file of the same name in the
  // other.
  expect([fileOf('files', 'notes.txt'), fileOf('uploads', 'notes.txt')].map(existsSync)).toEqual([
    false,
    true,
  ]);

  await press(page, 'SMS');
  await page.getByText('مانده اعتبار').waitFor();
  await close();
});
