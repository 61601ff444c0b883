import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { launchBrowser, openPhone, signIn, TestServer } from './kit.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), TestServer.start()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it('keeps a person signed in over reloads and a killed server, until another phone takes over', async () => {
  const first = await openPhone(browser, server.address);
  const { page } = first;
  const sheet = page.getByRole('dialog', { name: 'ورود / ثبت نام' });
  await signIn(page, server, '09121234567');
  await expect.poll(() => new URL(page.url()).pathname).toBe('/games');

  const expectSignedIn = async () => {
    await page.reload();
    await page.locator('#app-splash').waitFor({ state: 'detached' });
    await page.waitForLoadState('networkidle');
    expect(await sheet.count()).toBe(0);
  };
  await expectSignedIn();

  first.expectedErrors.push(/ERR_CONNECTION_REFUSED|ERR_CONNECTION_RESET|WebSocket/);
  await server.kill();
  await server.start();
  await expectSignedIn();

  const second = await openPhone(browser, server.address);
  await signIn(second.page, server, '09121234567');
  await page.getByText('نشست شما در دستگاه دیگری فعال شده است').waitFor();
  await sheet.waitFor();
  await second.page.reload();
  await second.page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await second.page.getByRole('dialog').count()).toBe(0);

  await second.close();
  await first.close();
});
