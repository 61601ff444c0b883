/*
 * Tests the staff list of orders, the expiry of unpaid ones and the credit for text messages. A
 * buyer creates orders and decides on them through the payment page, while a staff member, whose
 * role changes along the way, reads the results. The second test copies an order that the first
 * has made, so the order of the tests matters.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { PaymentOrder } from '#rules/records/shop.ts';
import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import type { SmsCredit } from '#rules/records/staffServer.ts';
import { createTestMessages } from '../outside/textMessages.ts';
import { expireOrders } from '../shop/payments.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let staff: TestPlayer;
let buyer: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  staff = await signIn(server, '+989180000011');
  buyer = await signIn(server, '+989180000012', 'سارا');
});
afterAll(() => server.close());

async function order(): Promise<string> {
  const choice = { productType: 'gems', productKey: 'gems_80' };
  return (await buyer.call<PaymentOrder>('POST', '/payments/create', choice)).body.orderId;
}

/**
 * Answers the payment page as its form would. Redirects are not followed, as only the decision
 * matters here.
 */
const decide = (orderId: string, choice: 'pay' | 'cancel') =>
  fetch(`${server.url}/pay/${orderId}`, {
    method: 'POST',
    body: new URLSearchParams({ choice }),
    redirect: 'manual',
  });

const listed = async () => (await staff.call<PurchaseRecord[]>('GET', '/admin/payments')).body;

test('an abandoned order expires, and a late payment is still delivered', async () => {
  server.give(staff, { role: 'observer' });
  const { store } = server.context;
  const [abandoned = '', cancelled = '', fresh = ''] = [await order(), await order(), await order()];
  await decide(cancelled, 'cancel');
  const old = store.orders.get(abandoned);
  // Moves the creation back by an hour, so that the order is old enough to expire without waiting.
  if (old) store.orders.put({ ...old, createdAt: new Date(Date.now() - 3_600_000).toISOString() });
  expireOrders(server.context);
  const statuses = Object.fromEntries((await listed()).map(({ id, status }) => [id, status]));
  expect(statuses).toEqual({ [abandoned]: 'expired', [cancelled]: 'failed', [fresh]: 'pending' });

  const gems = store.users.get(buyer.id)?.gem ?? 0;
  await decide(abandoned, 'pay');
  // Paying a second time must not deliver again: the balance grows by 80, not 160.
  await decide(abandoned, 'pay');
  expect(store.users.get(buyer.id)?.gem).toBe(gems + 80);
  // It was created first, but its payment is now the latest event, which puts it on top.
  const [latest] = await listed();
  expect(latest).toMatchObject({
    id: abandoned,
    status: 'paid',
    userName: 'سارا',
    description: '80 جم',
    amountRials: 890_000,
  });
  expect((await buyer.call('GET', '/admin/payments')).status).toBe(403);
});

test('the latest 5,000 orders are listed, by when they were paid or last changed', async () => {
  const { store } = server.context;
  const [order] = store.orders.all();
  if (!order) throw new Error('There is no order.');
  // Dates in 2100 place these orders ahead of those from the test before.
  const iso = (index: number) => new Date(Date.UTC(2100, 0, 1) + index).toISOString();
  store.change(() => {
    for (let index = 0; index <= 5000; index += 1) {
      const paidAt = index % 2 === 0 ? iso(index) : null;
      // Even orders are paid at their index and have an old `updatedAt`; odd ones are unpaid and
      // changed at their index. Only a sort that uses both times gives an unbroken row.
      store.orders.put({ ...order, id: `order ${index}`, paidAt, updatedAt: iso(paidAt ? 0 : index) });
    }
  });
  const ids = (await listed()).map(({ id }) => id);
  // Runs from 5000 down to 1: order 0 is the oldest of the 5,001 and falls off the end.
  expect(ids).toEqual(Array.from({ length: 5000 }, (_, index) => `order ${5000 - index}`));
});

test('each code lowers the credit, which only administrators see', async () => {
  server.give(staff, { role: 'admin' });
  const credit = async () => (await staff.call<SmsCredit>('GET', '/admin/sms/credit')).body;
  const before = await credit();
  // Keeps what is logged while sending out of the test output.
  const print = vi.spyOn(console, 'log').mockImplementation(() => {});
  await createTestMessages(server.context.store).sendCode('+989180000012', '123456');
  print.mockRestore();
  expect((await credit()).credit).toBeCloseTo(before.credit - 1);
  expect((await credit()).balanceRials).toBeLessThan(before.balanceRials);
  // The new role counts from the next call, without another sign-in.
  server.give(staff, { role: 'observer' });
  expect((await staff.call('GET', '/admin/sms/credit')).status).toBe(403);
});
