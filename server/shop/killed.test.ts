/*
 * Sends purchases, payments, gifts and referral claims at once, kills the server among them, and
 * checks that Sara's gems equal what her stored records add up to. The records are the measure
 * because a killed server leaves requests whose outcome the client cannot know. The first server
 * is a separate process; after its death the store is opened directly, and then a second server on
 * the same folder gets the full load twice.
 */
import { expect, test } from 'vitest';
import type { PaymentOrder, ReferralSummary, ShopItem } from '#rules/records/shop.ts';
import { referralRewards } from '#rules/referrals.ts';
import { ServerProcess } from '../serverProcess.ts';
import { databasePath, openStore, type Store } from '../store.ts';
import { createPlayer, type Reachable, signIn, startTestServer, type TestPlayer } from '../testPlayer.ts';

const purchases = 200;
/** Successful purchases. */
const killAfter = 2;
/**
 * Must equal giftPriceGems in items.ts.
 */
const giftPrice = 10;
/**
 * Fully paid, these bring 1200 + 550 + 550 = 2300 gems and 30 + 30 = 60 days. Two products occur
 * twice, so each order must be credited by itself.
 */
const packs = ['gems_1200', 'gems_550', 'gems_550', 'sub_30', 'sub_30'];

const giftId = 'football_disc_blue_star';
/**
 * Takes the number from the key: 'gems_550' gives 550.
 */
const amountOf = (productKey: string) => Number(productKey.split('_')[1]);

/**
 * Redirects are not followed, so the status seen is that of the payment itself.
 */
const pay = (server: Pick<Reachable, 'url'>, orderId: string) =>
  fetch(`${server.url}/pay/${orderId}`, {
    method: 'POST',
    body: new URLSearchParams({ choice: 'pay' }),
    redirect: 'manual',
  });

/**
 * Counts gifts by their chat messages, which giveItem stores in the same transaction as the
 * charge.
 */
const giftsFrom = (store: Store, { id }: TestPlayer) =>
  [...store.directMessages.all()].filter(
    ({ message, senderId }) => senderId === id && message.startsWith('[ITEM_GIFT:'),
  );

/** The gems that a player must have after everything that he has paid, earned, bought and given away. */
function expectedGems(store: Store, prices: Map<string, number>, player: TestPlayer) {
  const { id } = player;
  const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
  const paid = store.orders.find('user', id).filter(({ status }) => status === 'paid');
  const claimed = store.users.get(id)?.claimedReferralSteps ?? [];
  // Counts each owned item as bought at its list price, so this suits only a player who has
  // received no gifts: Sara, not Reza.
  return (
    sum(paid.map(({ productKey }) => (productKey.startsWith('gems') ? amountOf(productKey) : 0))) +
    sum(claimed.map((step) => referralRewards.find(({ invites }) => invites === step)?.gems ?? 0)) -
    sum(store.ownedItems.find('user', id).map(({ itemId }) => prices.get(itemId) ?? 0)) -
    giftsFrom(store, player).length * giftPrice
  );
}

test('gems and goods match after 200 purchases at once, also when the server is killed among them', async () => {
  const first = await ServerProcess.start();
  const { dataFolder } = first;
  const [sara, reza] = [await signIn(first, '+989176660001'), await signIn(first, '+989176660002')];
  // Friendship comes first, because giveItem refuses gifts to others.
  await reza.call('POST', '/friends/requests', { receiverId: sara.id });
  const [request] = (await sara.call<{ id: string }[]>('GET', '/notifications')).body;
  await sara.call('POST', `/friends/requests/${request?.id}/accept`);
  const { inviteCode } = (await sara.call<ReferralSummary>('GET', '/referrals/summary')).body;
  // Gives Sara the one invite that her claims below refer to.
  await reza.call('POST', '/referrals/code', { code: inviteCode });
  const items = (await sara.call<ShopItem[]>('GET', '/shop/game-items')).body;
  const prices = new Map(items.map(({ id, priceGems }) => [id, priceGems]));
  const orders: string[] = [];
  for (const productKey of packs) {
    const productType = productKey.startsWith('gems') ? 'gems' : 'subscription';
    const { body } = await sara.call<PaymentOrder>('POST', '/payments/create', { productType, productKey });
    orders.push(body.orderId);
  }
  // Paying the 1200 gems ahead lets purchases succeed from the start, while the other payments
  // race with them.
  await pay(first, orders[0] ?? '');

  /** As several tabs of one session would send them. */
  const sendAll = async (server: Pick<Reachable, 'url'>, player: TestPlayer, notePurchase = () => {}) => {
    const send = async (work: () => Promise<{ status: number }>) => {
      // A request that breaks off with the server counts as 0 and does not fail the test.
      const status = await work().then(
        (reply) => reply.status,
        () => 0,
      );
      // Refusals belong to the load, as an item can be bought only once; a 500 fails the test.
      expect([0, 200, 303, 400, 403, 409]).toContain(status);
    };
    // The requests go round the list: with 40 items, each would be asked for five times, and one
    // of the five may succeed.
    const buying = Array.from({ length: purchases }, (_, count) => {
      const item = items[count % items.length];
      return async () => {
        const reply = await player.call('POST', `/shop/game-items/${item?.id}/purchase`);
        if (reply.status === 200) notePurchase();
        return reply;
      };
    });
    // Four rounds of 5 + 5 + 2 requests make 48, so each order is paid and completed repeatedly
    // but may be credited once.
    const others = Array.from({ length: 4 }, () => [
      ...orders.map((orderId) => () => pay(server, orderId)),
      ...orders.map((orderId) => () => player.call('POST', '/payments/complete', { orderId })),
      () => player.call('POST', '/referrals/claim', { invites: 1 }),
      () => player.call('POST', `/shop/game-items/${giftId}/gift`, { receiverId: reza.id }),
    ]).flat();
    // Puts one of the 48 behind each of the first 48 purchases; the remaining purchases follow
    // alone.
    const mixed = buying.flatMap((buy, place) => [buy, others[place] ?? []].flat());
    await Promise.all(mixed.map(send));
  };

  let bought = 0;
  await sendAll(first, sara, () => {
    bought += 1;
    // Not awaited, so the other requests are still under way when the process dies. Replies that
    // arrive later can raise the count further, but do not kill again.
    if (bought === killAfter) void first.kill();
  });
  // Waits until the process is gone, and ends it if fewer than two purchases succeeded, before
  // this process opens its database.
  await first.kill();
  const found = openStore(databasePath(dataFolder));
  // There can be more than were counted: a purchase may be stored although its answer was lost.
  expect(found.ownedItems.count('user', sara.id)).toBeGreaterThanOrEqual(bought);
  expect(found.users.get(sara.id)?.gem).toBe(expectedGems(found, prices, sara));
  found.close();

  const second = await startTestServer({ dataFolder });
  const { store } = second.context;
  // Uses the token from the first server, so the session must have survived the kill too.
  const back = createPlayer(second, { token: sara.token, user: { id: sara.id } }, sara.device);
  // The first round completes what the kill cut short; the second repeats it all and must not
  // credit anything twice.
  await sendAll(second, back);
  await sendAll(second, back);
  const account = store.users.get(sara.id);
  expect(account?.gem).toBe(expectedGems(store, prices, sara));
  expect(account?.gem).toBeGreaterThanOrEqual(0);
  expect(orders.map((id) => store.orders.get(id)?.status)).toEqual(packs.map(() => 'paid'));
  const days = (Date.parse(account?.subscriptionUntil ?? '') - Date.now()) / 86_400_000;
  // The two packs must follow each other and not overlap. One decimal allows a difference of 0.05
  // days, or 72 minutes, for the time the test takes.
  expect(days).toBeCloseTo(60, 1);
  // Reza buys nothing, so each of his items must have its gift message.
  expect(store.ownedItems.count('user', reza.id)).toBe(giftsFrom(store, sara).length);
  // The second server goes first, because closing the first deletes the folder they share.
  await second.close();
  await first.close();
});
