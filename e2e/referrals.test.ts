/*
 * Follows an invitation from both sides in a browser: the guest enters the inviter's code in the
 * shop, and the inviter then collects the reward. The code is fetched over the API, while the rest
 * goes through the dialog that openDialog opens for either player. The order matters, because the
 * inviter has nothing to collect until the guest's code is registered. The last check reads the
 * gems from the server's store.
 */
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ReferralSummary } from '#rules/records/shop.ts';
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

it('a new player enters the code of a friend, who then takes his gems', async () => {
  const inviter = await signIn(server, '+989186000001', 'سارا');
  const guest = await signIn(server, '+989186000002', 'رضا');
  const { inviteCode } = (await inviter.call<ReferralSummary>('GET', '/referrals/summary')).body;
  const openDialog = async (player: typeof guest) => {
    const phone = await openAs(browser, server, player, '/shop');
    await phone.page.getByRole('button', { name: 'دعوت از دوستان' }).click();
    return phone;
  };

  const guestPhone = await openDialog(guest);
  // The wrong code is answered with status 400, which the browser logs as an error.
  guestPhone.expectedErrors.push(/\b400\b/);
  const { page } = guestPhone;
  const field = page.getByLabel('کد دعوت دوستت را وارد کن');
  const enter = async (code: string) => {
    await field.fill(code);
    await page.getByRole('button', { name: 'ثبت کد دعوت' }).click();
  };
  await enter('wrong');
  await page.getByText('کد دعوت اشتباه است.').waitFor();
  // The leading space checks that a code pasted with a blank is accepted.
  await enter(` ${inviteCode}`);
  await page.getByText(/دعوت‌کننده شما با آیدی \d+ ثبت شده است/).waitFor();
  // Once an inviter is registered, the field must not be offered again.
  await field.waitFor({ state: 'detached' });
  await guestPhone.close();

  const inviterPhone = await openDialog(inviter);
  await inviterPhone.page.getByText('رضا').waitFor();
  await inviterPhone.page.getByRole('button', { name: 'دریافت' }).click();
  await inviterPhone.page.getByText('20 جم به حساب شما اضافه شد').waitFor();
  await inviterPhone.page.getByText('گرفته شد').waitFor();
  expect(server.context.store.users.get(inviter.id)?.gem).toBe(20);
  await inviterPhone.close();
});
