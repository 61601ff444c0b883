import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ServerProcess } from '#server/serverProcess.ts';
import { launchBrowser, openPhone, signInOnPage } from './kit/browser.ts';

let browser: Browser;
let server: ServerProcess;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchBrowser(), ServerProcess.start()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

it('keeps a person signed in over reloads and a killed server, until another phone takes over', async () => {
  const first = await openPhone(browser, server.url);
  const { page } = first;
  const sheet = page.getByRole('dialog', { name: 'ورود / ثبت نام' });
  await signInOnPage(page, server, '09121234567');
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

  // The first phone may be requesting something at the moment when its session ends.
  first.expectedErrors.push(/401/);
  const second = await openPhone(browser, server.url);
  await signInOnPage(second.page, server, '09121234567');
  await page.getByText('نشست شما در دستگاه دیگری فعال شده است').waitFor();
  await sheet.waitFor();
  await second.page.reload();
  await second.page.locator('#app-splash').waitFor({ state: 'detached' });
  expect(await second.page.getByRole('dialog').count()).toBe(0);

  await second.close();
  await first.close();
});

it('keeps the request for a code over a reload, a full storage and a wrong code', async () => {
  const phone = await openPhone(browser, server.url);
  const { page } = phone;
  const sheet = page.getByRole('dialog');
  await page.getByLabel('شماره موبایل').fill('09121234567');
  await page.getByRole('button', { name: 'ارسال کد' }).click();
  const codeField = page.getByLabel('کد 6 رقمی');
  await codeField.waitFor();
  await page.reload();
  const code = await server.readCode('09121234567');
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
    addEventListener('roomAgain', () => {
      IDBObjectStore.prototype.put = put;
    });
  });
  await codeField.pressSequentially(code === '111111' ? '222222' : '111111');
  await sheet.getByRole('alert').getByText(/حافظه/).waitFor();
  await page.evaluate(() => dispatchEvent(new Event('roomAgain')));
  phone.expectedErrors.push(/400/);
  await page.getByRole('button', { name: 'تایید کد' }).click();
  await sheet.getByRole('alert').getByText('نامعتبر').waitFor();
  await codeField.pressSequentially(code);
  await sheet.waitFor({ state: 'detached' });
  await phone.close();
});
