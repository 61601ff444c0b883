/*
 * Drives the payment and referral pages in a browser against a test server without bots, and
 * compares what a page shows with the records in the server's store. One browser and one server
 * serve the whole file, so what a test changes in the store is still there for the tests after it.
 * The tests use different phone numbers, and their exact gem counts depend on that. Typically a
 * test signs its player in over the API, opens a phone as that player, acts on the page and then
 * reads the account.
 */
import { createPrivateKey, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createFakeStore } from '#core/wrapper/fakeStore.ts';
import type { PaymentOrder, ReferralSummary } from '#rules/records/shop.ts';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { type Browser, openPhone, type Phone, shareBrowser, signInOnPage } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  // Neither needs the other, so both start at the same time.
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
});
afterAll(async () => {
  // Either may still be unset when the setup has failed, and the cleanup must not add an error of
  // its own.
  await browser?.close();
  await server?.close();
});

/**
 * Looks the account up afresh at each call, so that a poll sees later changes.
 */
const accountOf = ({ id }: { id: string }) => server.context.store.users.get(id);

it('the web gateway leads back to a page that knows how the payment ended', async () => {
  const buyer = await signIn(server, '+989185000001');
  // Each call makes a new order, because this test needs two: the first is cancelled, the second
  // is paid.
  const createPayment = async () => {
    const order = { productType: 'gems', productKey: 'gems_80' };
    return (await buyer.call<PaymentOrder>('POST', '/payments/create', order)).body.paymentUrl ?? '';
  };
  const phone = await openAs(browser, server, buyer, await createPayment());
  const { page } = phone;
  const paid = page.getByRole('heading', { name: 'پرداخت موفق' });
  const returnToShop = async () => {
    const button = page.getByRole('button', { name: 'بازگشت به فروشگاه' });
    await button.click();
    await expect.poll(() => new URL(page.url()).pathname).toBe('/shop');
    // The address alone is not enough: once the button has gone too, the next step back starts
    // from the shop and not from a result that is still on screen.
    await button.waitFor({ state: 'detached' });
  };
  await page.getByRole('button', { name: 'انصراف' }).click();
  await page.getByRole('heading', { name: 'پرداخت ناموفق' }).waitFor();
  await page.getByText('خرید شما ناموفق بود').waitFor();
  await page.goto(`${server.url}${await createPayment()}`);
  await page.getByRole('button', { name: 'پرداخت' }).click();
  await paid.waitFor();
  // Exactly 80 also means that the order cancelled before gave nothing.
  expect(accountOf(buyer)?.gem).toBe(80);
  // Back to the gateway, which sends the buyer on to the result.
  await page.goBack();
  await paid.waitFor();
  // Still 80 and not 160: seeing the result of a paid order again must not credit it twice.
  expect(accountOf(buyer)?.gem).toBe(80);
  // The page asks for the result each time that it is opened.
  await returnToShop();
  await page.goBack();
  await paid.waitFor();
  expect(accountOf(buyer)?.gem).toBe(80);

  await returnToShop();
  // This address has no orderId, so the page must call the order number invalid and still offer
  // the way to the shop.
  await goTo(page, '/payment/result?status=fail');
  await page.getByText('شناسه سفارش نامعتبر است').waitFor();
  await returnToShop();
  await phone.close();
});

it('an order waits for the network and for a new sign-in', async () => {
  const number = '+989185000009';
  const buyer = await signIn(server, number);
  const order = { productType: 'gems', productKey: 'gems_80' };
  const { orderId, paymentUrl } = (await buyer.call<PaymentOrder>('POST', '/payments/create', order)).body;
  const phone = await openAs(browser, server, buyer, paymentUrl ?? '');
  const { page } = phone;
  // Chromium logs an aborted request as net::ERR_FAILED, so that error is allowed before the first
  // request is cut off.
  phone.expectedErrors.push(/ERR_FAILED/);
  const paid = page.getByRole('heading', { name: 'پرداخت موفق' });
  await page.route('**/api/auth/me', (route) => route.abort());
  await page.getByRole('button', { name: 'پرداخت' }).click();
  const offline = page.getByRole('dialog', { name: 'شما آفلاین هستید' });
  await offline.waitFor();
  // The block has to go before the retry, or the retry would be aborted as well.
  await page.unroute('**/api/auth/me');
  await offline.getByRole('button', { name: 'تلاش مجدد' }).click();
  await paid.waitFor();
  await phone.close();

  // A second phone, not signed in, opens the result of the same order. It signs in with the
  // buyer's number, and the order in the address has to survive that.
  const stranger = await openPhone(browser, `${server.url}/payment/result?orderId=${orderId}&status=ok`);
  await signInOnPage(stranger.page, server, number);
  await stranger.page.getByRole('heading', { name: 'پرداخت موفق' }).waitFor();
  await stranger.close();
});

/** Simulates the Android wrapper of a store's build; `store` answers from the test. */
async function enterWrapper({ page }: Phone, store: ReturnType<typeof createFakeStore>) {
  type StoreMethod = 'purchaseBazaarProduct' | 'consumeBazaarPurchase' | 'queryBazaarPurchases';
  const call = (method: StoreMethod, ...texts: [string, string, string]) => store.bridge[method]?.(...texts);
  // Runs in the test process, yet every page of this phone can call it, also after a navigation.
  await page.exposeFunction('callStore', call);
  // An answer that arrives while the page is navigating cannot be evaluated; it is dropped instead
  // of failing the test as an unhandled rejection.
  store.deliver = (result) =>
    void page.evaluate((answer) => window.__nuvaroBazaarResult?.(answer), result).catch(() => undefined);
  // An init script runs only in documents loaded later, before their own scripts, so the caller
  // has to navigate after this. The method names must match those of StoreMethod.
  await page.addInitScript(`
    const methods = ['purchaseBazaarProduct', 'consumeBazaarPurchase', 'queryBazaarPurchases'];
    window.NuvaroNative = { getPlatform: () => 'android' };
    window.NuvaroAndroid = {
      getPaymentChannel: () => 'bazaar',
      ...Object.fromEntries(methods.map((name) => [name, (...texts) => void callStore(name, ...texts)])),
    };`);
}

it('a store build pays in the store, and finishes at its start what was paid before', async () => {
  const buyer = await signIn(server, '+989185000002');
  const key = createPrivateKey(readFileSync(join(server.context.options.dataFolder, 'test-store-key.pem')));
  const store = createFakeStore('bazaar', (text) =>
    sign('sha256', Buffer.from(text), key).toString('base64'),
  );
  const { games } = server.context.store;
  const chess = games.first('slug', 'chess')!;
  games.put({ ...chess, vip: true });
  // The wrapper must exist before the app starts, so the phone first waits on another page.
  const phone = await openAs(browser, server, buyer, '/empty', { viewport: { width: 360, height: 640 } });
  await enterWrapper(phone, store);
  // Bought straight from the fake store while the app is not running, so the purchase is still
  // open when the app starts.
  store.bridge.purchaseBazaarProduct?.('gems_260', 'lost order', 'lost request');
  await phone.page.goto(`${server.url}/games/list`);
  // Both must hold: the gems are credited, and the purchase is consumed and gone from the store's
  // list.
  await expect.poll(() => [accountOf(buyer)?.gem, store.purchases.length]).toEqual([260, 0]);

  await phone.page.getByRole('button', { name: chess.name }).click();
  const lastPlan = phone.page.getByRole('button', { name: '120,000 تومان' });
  await lastPlan.waitFor();
  // Fully seen without scrolling, also on a short phone.
  const isSeen = (button: Element) =>
    button.getBoundingClientRect().bottom <=
    (button.closest('.dialog-body')?.getBoundingClientRect().bottom ?? 0);
  await expect.poll(() => lastPlan.evaluate(isSeen)).toBe(true);
  await phone.page.getByRole('button', { name: '45,000 تومان' }).click();
  await phone.page.getByText('پرداخت با موفقیت انجام شد').waitFor();
  await phone.page.getByText('وضعیت: فعال', { exact: true }).waitFor();
  expect(Date.parse(accountOf(buyer)?.subscriptionUntil ?? '')).toBeGreaterThan(Date.now());
  expect(store.purchases).toEqual([]);
  await phone.close();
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
  // The wrong code below is answered with status 400, which the browser logs as an error.
  guestPhone.expectedErrors.push(/\b400\b/);
  const { page } = guestPhone;
  const field = page.getByLabel('کد دعوت دوستت را وارد کن');
  const enter = async (code: string) => {
    await field.fill(code);
    await page.getByRole('button', { name: 'ثبت کد دعوت' }).click();
  };
  await enter('wrong');
  await page.getByText('کد دعوت اشتباه است.').waitFor();
  // The leading space is deliberate: a code pasted with a blank must still be accepted.
  await enter(` ${inviteCode}`);
  await page.getByText(/دعوت‌کننده شما با آیدی \d+ ثبت شده است/).waitFor();
  await field.waitFor({ state: 'detached' });
  await guestPhone.close();

  const inviterPhone = await openDialog(inviter);
  await inviterPhone.page.getByText('رضا').waitFor();
  await inviterPhone.page.getByRole('button', { name: 'دریافت' }).click();
  await inviterPhone.page.getByText('20 جم به حساب شما اضافه شد').waitFor();
  await inviterPhone.page.getByText('گرفته شد').waitFor();
  // The 20 gems arrive only after the inviter has tapped the button for them.
  expect(server.context.store.users.get(inviter.id)?.gem).toBe(20);
  await inviterPhone.close();
});
