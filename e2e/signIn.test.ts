/*
 * Signs people in by phone number and code while things go wrong: reloads, a killed server, full
 * storage, a second device and lost answers. The server runs as a process of its own, so it can be
 * killed, and the codes are read from it. The first two tests share one phone and number and must
 * run in this order. The others reach the server through a line that can drop connections, with a
 * route on the page that can withhold answers.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { ServerProcess } from '#server/serverProcess.ts';
import { type Browser, openPhone, type Phone, shareBrowser, signInOnPage } from './kit/browser.ts';
import { type Line, openLine } from './kit/line.ts';

const phoneNumber = '09121234567';

let browser: Browser;
let server: ServerProcess;
/** A person's first phone, signed in by the first test and out by the second. */
let first: Phone;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), ServerProcess.start()]);
  first = await openPhone(browser, server.url);
});

afterAll(async () => {
  await first?.close();
  await browser?.close();
  await server?.close();
});

/**
 * Takes the absence of a dialog as proof of the session. The count is made once the splash is gone
 * and the network is quiet, as the sign-in sheet could otherwise still be on its way.
 */
async function expectSignedInAfterReload(page: Page) {
  await page.reload();
  await page.locator('#app-splash').waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  expect(await page.getByRole('dialog').count()).toBe(0);
}

it('keeps a person signed in over reloads and a killed server', async () => {
  const { page } = first;
  await signInOnPage(page, server, phoneNumber);
  await expect.poll(() => new URL(page.url()).pathname).toBe('/games');
  await expectSignedInAfterReload(page);

  first.expectedErrors.push(/ERR_CONNECTION_REFUSED|ERR_CONNECTION_RESET|WebSocket/);
  await server.kill();
  // The new process knows nothing from memory, so the session has to come from what was stored.
  await server.start();
  await expectSignedInAfterReload(page);
});

it('keeps the request for a code over a reload, a full storage and a wrong code, and signs the first phone out', async () => {
  // The first phone may be requesting something at the moment when its session ends.
  first.expectedErrors.push(/401/);
  const second = await openPhone(browser, server.url);
  const { page } = second;
  const sheet = page.getByRole('dialog');
  await page.getByLabel('شماره موبایل').fill(phoneNumber);
  await page.getByRole('button', { name: 'ارسال کد' }).click();
  const codeField = page.getByLabel('کد 6 رقمی');
  await codeField.waitFor();
  await page.reload();
  // Read after the reload and without a new request, so the page must still accept the code asked
  // for before.
  const code = await server.readCode(phoneNumber);
  // Makes writes to the browser's database fail as if it were full, until the event puts the
  // original method back. It comes after the reload, which would have undone it.
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
    addEventListener('roomAgain', () => {
      IDBObjectStore.prototype.put = put;
    });
  });
  // Picks a code that is certainly wrong: 111111, or 222222 if the real one happens to be 111111.
  // Typing the last digit sends it without a button.
  await codeField.pressSequentially(code === '111111' ? '222222' : '111111');
  await sheet.getByRole('alert').getByText(/حافظه/).waitFor();
  await page.evaluate(() => dispatchEvent(new Event('roomAgain')));
  second.expectedErrors.push(/400/);
  await page.getByRole('button', { name: 'تایید کد' }).click();
  await sheet.getByRole('alert').getByText('نامعتبر').waitFor();
  await codeField.pressSequentially(code);
  await sheet.waitFor({ state: 'detached' });

  // The second sign-in ends the session of the first phone, which has to say so and offer the
  // sign-in again.
  await first.page.getByText('نشست شما در دستگاه دیگری فعال شده است').waitFor();
  await first.page.getByRole('dialog', { name: 'ورود / ثبت نام' }).waitFor();
  await expectSignedInAfterReload(page);
  await second.close();
});

describe('a line that loses answers', () => {
  let line: Line;
  let phone: Phone;
  /** Steps that have lost an answer; the server has done what they asked for. */
  let lost: string[];
  /** Whether the next answer is lost, too. */
  let isBroken: (step: string) => boolean;

  beforeAll(async () => {
    line = await openLine(server.url);
    phone = await openPhone(browser, line.url);
    phone.expectedErrors.push(/ERR_CONNECTION_RESET/);
    await phone.page.route(/\/auth\/(login|verify-otp|complete-registration)$/, async (route) => {
      // Keeps what follows the last slash: an address ending in /auth/verify-otp gives verify-otp.
      const step = route.request().url().replace(/.*\//, '');
      if (!isBroken(step)) return route.continue();
      lost.push(step);
      // The request does reach the server and takes effect there. The page sees just a broken
      // connection and cannot tell the difference.
      await route.fetch();
      await route.abort('connectionreset');
    });
  });
  beforeEach(() => {
    lost = [];
  });
  afterAll(async () => {
    await phone?.close();
    await line?.close();
  });

  it('signs a newcomer in although each step has to be sent twice', async () => {
    const { page } = phone;
    await page.getByLabel('شماره موبایل').waitFor();
    await page.waitForLoadState('networkidle');
    // The network drops all connections, so that the first step does not even arrive.
    line.changeSilently();
    // A step loses its first answer and gets the second: verify-otp is not in the list at first,
    // is added when lost, and then passes. The login is left out because the dropped line already
    // makes it fail.
    isBroken = (step) => step !== 'login' && !lost.includes(step);
    await signInOnPage(page, server, '09121234568', 'نیلوفر');
    expect(lost).toEqual(['verify-otp', 'complete-registration']);
  });

  it('leaves the player where he was when he has to load the page again', async () => {
    const { page } = phone;
    const press = (name: string) => page.getByRole('button', { name }).click();
    const loseAndReload = async (act: () => Promise<void>) => {
      isBroken = () => true;
      await act();
      await page.getByRole('dialog', { name: 'شما آفلاین هستید' }).waitFor();
      // Has to be switched before the button is pressed, so that the requests after the reload get
      // their answers.
      isBroken = () => false;
      // Both start together, since the load event could pass before a later wait began.
      await Promise.all([page.waitForEvent('load'), press('تلاش مجدد')]);
    };
    // Removes the session of the newcomer from the test before. An open connection can hold the
    // deletion back, and the reload closes it.
    await page.evaluate(() => indexedDB.deleteDatabase('nuvaro-auth'));
    await page.reload();
    const ask = async () => {
      await page.getByLabel('شماره موبایل').fill('09121234569');
      await press('ارسال کد');
    };
    await loseAndReload(ask);
    await ask();
    // Read after the second request, so it is the code that counts now.
    const code = await server.readCode('09121234569');
    const enterCode = () => page.getByLabel('کد 6 رقمی').fill(code);
    await loseAndReload(enterCode);
    // The server accepted this code once, but the answer was lost. It has to accept the same code
    // again.
    await enterCode();
    const nameField = page.getByLabel('نام نمایشی');
    await nameField.waitFor();
    await loseAndReload(async () => {
      await nameField.fill('آرش');
      await press('تکمیل ثبت نام');
    });
    // The registration was completed although its answer was lost, so the code alone now leads in
    // and no name is asked for.
    await enterCode();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await expectSignedInAfterReload(page);
  });
});
