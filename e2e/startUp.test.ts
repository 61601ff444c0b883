import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { TestServer } from '#server/testPlayer.ts';
import { launchBrowser, openPhone } from './kit/browser.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  // On localhost the app starts without its media, so the test uses another host name.
  const namedHost = '--host-resolver-rules=MAP play.test 127.0.0.1';
  [browser, server] = await Promise.all([launchBrowser(namedHost), startServerWithoutBots()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it('offers another try when the media cannot be reached', async () => {
  const phone = await openPhone(browser, 'about:blank');
  const { page } = phone;
  phone.expectedErrors.push(/ERR_FAILED/);
  await page.route('**/asset-manifest.json', (route) => route.abort());
  await page.goto(`http://play.test:${server.port}`);
  const gate = page.getByRole('dialog', { name: 'اتصال برقرار نشد' });
  await gate.waitFor();
  expect(await page.locator('#app-splash').isVisible()).toBe(true);
  await page.unroute('**/asset-manifest.json');
  await gate.getByRole('button', { name: 'تلاش مجدد' }).click();
  await page.getByRole('dialog', { name: 'ورود / ثبت نام' }).waitFor();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await gate.count()).toBe(0);
  await phone.close();
});

it('downloads the core media once and reads them from the device afterwards', async () => {
  const phone = await openPhone(browser, server.url);
  const { page } = phone;
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  const bundles: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('.bundle')) bundles.push(request.url());
  });
  await page.reload();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(bundles).toEqual([]);
  await phone.close();
});
