import { createPrivateKey, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createFakeStore } from '#core/wrapper/fakeStore.ts';
import type { PaymentOrder } from '#rules/records/shop.ts';
import { signIn, type TestServer } from '#server/testPlayer.ts';
import { launchBrowser, type Phone } from './kit/browser.ts';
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

const accountOf = ({ id }: { id: string }) => server.context.store.users.get(id);

it('the web gateway leads back to a page that knows how the payment ended', async () => {
  const buyer = await signIn(server, '+989185000001');
  const phone = await openAs(browser, server, buyer, '/games');
  const { page } = phone;
  const pay = async (choice: string) => {
    const order = { productType: 'gems', productKey: 'gems_80' };
    const { paymentUrl } = (await buyer.call<PaymentOrder>('POST', '/payments/create', order)).body;
    await page.goto(`${server.url}${paymentUrl}`);
    await page.getByRole('button', { name: choice }).click();
  };
  await pay('انصراف');
  await page.getByRole('heading', { name: 'پرداخت ناموفق' }).waitFor();
  await page.getByText('خرید شما ناموفق بود').waitFor();
  await pay('پرداخت');
  await page.getByRole('heading', { name: 'پرداخت موفق' }).waitFor();
  await page.reload();
  await page.getByRole('heading', { name: 'پرداخت موفق' }).waitFor();
  expect(accountOf(buyer)?.gem).toBe(80);
  // Back to the gateway, which sends the buyer on to the result.
  await page.goBack();
  await page.getByRole('heading', { name: 'پرداخت موفق' }).waitFor();
  expect(accountOf(buyer)?.gem).toBe(80);

  await page.goto(`${server.url}/payment/result?status=fail`);
  await page.getByText('شناسه سفارش نامعتبر است').waitFor();
  await page.getByRole('button', { name: 'بازگشت به فروشگاه' }).click();
  await expect.poll(() => new URL(page.url()).pathname).toBe('/shop');
  await phone.close();
});

/** Simulates the Android wrapper of a store's build; `store` answers from the test. */
async function enterWrapper({ page }: Phone, store: ReturnType<typeof createFakeStore>) {
  type StoreMethod = 'purchaseBazaarProduct' | 'consumeBazaarPurchase' | 'queryBazaarPurchases';
  const call = (method: StoreMethod, ...texts: [string, string, string]) => store.bridge[method]?.(...texts);
  await page.exposeFunction('callStore', call);
  store.deliver = (result) =>
    void page.evaluate((answer) => window.__nuvaroBazaarResult?.(answer), result).catch(() => undefined);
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
  const phone = await openAs(browser, server, buyer, '/games', { viewport: { width: 360, height: 640 } });
  await enterWrapper(phone, store);
  store.bridge.purchaseBazaarProduct?.('gems_260', 'lost order', 'lost request');
  await phone.page.reload();
  await expect.poll(() => [accountOf(buyer)?.gem, store.purchases.length]).toEqual([260, 0]);

  const { games } = server.context.store;
  const chess = games.first('slug', 'chess')!;
  games.put({ ...chess, vip: true });
  await phone.page.goto(`${server.url}/games/list`);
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
