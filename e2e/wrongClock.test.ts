/*
 * Signs in on phones whose clocks are wrong and checks that they stay signed in after a reload and
 * after the clock jumps. The error is put into `Date.now` of the page, while the server keeps the
 * real time. Each case has a browser page and a number of its own, on one shared server.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { TestServer } from '#server/testPlayer.ts';
import { type Browser, openPhone, shareBrowser, signInOnPage } from './kit/browser.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

const minute = 60_000;

/** Sets the clock of the current page; a reload resets it. */
const setClock = (page: Page, aheadMs: number) =>
  page.evaluate((ahead) => {
    // `performance.now` does not follow the replaced `Date.now`, so `aheadMs` counts from the real
    // time and is not added to the earlier error.
    const read = performance.now.bind(performance);
    const start = performance.timeOrigin + ahead;
    Date.now = () => Math.round(start + read());
  }, aheadMs);

it.each([
  ['a day ahead', 1440 * minute, '09121110001'],
  ['an hour behind', -60 * minute, '09121110002'],
  ['six minutes ahead', 6 * minute, '09121110003'],
])(
  'a phone that is %s signs in, comes back and stays when its clock is set',
  async (_name, ahead, number) => {
    const phone = await openPhone(browser, 'about:blank');
    const { page } = phone;
    // Runs before the page's own scripts on each load, so the wrong clock is back after the
    // reload.
    await page.addInitScript((ahead) => {
      const { now } = Date;
      Date.now = () => now() + ahead;
    }, ahead);
    await page.goto(server.url);
    await signInOnPage(page, server, number);
    // A request sent before the first response has corrected the clock is refused once.
    phone.expectedErrors.push(/status of 401/);

    const sheet = page.getByRole('dialog', { name: 'ورود / ثبت نام' });
    const expectSignedIn = async () => {
      // `count` does not wait: before the start has finished, a missing sheet would prove nothing.
      await page.locator('#app-splash').waitFor({ state: 'detached' });
      await page.waitForLoadState('networkidle');
      expect(await sheet.count()).toBe(0);
    };
    await page.reload();
    await expectSignedIn();

    // Listens before the clock moves, or a quick answer could be missed.
    const refreshed = page.waitForResponse((answer) => answer.url().endsWith('/auth/me') && answer.ok());
    // The phone that was 60 minutes behind is now 15 behind.
    await setClock(page, ahead + 45 * minute);
    await refreshed;
    await expectSignedIn();
    await phone.close();
  },
);
