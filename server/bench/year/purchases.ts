/*
 * Makes the purchases of the year: orders for gems or a subscription, and items that are worn at
 * once. Orders of every status are stored, but only a paid one changes the account, which later
 * steps of the year then read, such as the daily limit in `countStart`.
 */
import { randomBytes } from 'node:crypto';
import { catalogueItems } from '#rules/items.ts';
import { iso } from '../crowdWords.ts';
import { choose, dayMs, type Year } from './year.ts';

const products = [
  { productType: 'gems', productKey: 'gems_80', amount: 80, tomans: 89_000 },
  { productType: 'gems', productKey: 'gems_260', amount: 260, tomans: 219_000 },
  { productType: 'subscription', productKey: 'sub_30', amount: 30, tomans: 45_000 },
  { productType: 'subscription', productKey: 'sub_90', amount: 90, tomans: 80_000 },
] as const;
const soldItems = catalogueItems.filter(({ isActive }) => isActive);

/** An order at the gateway or in an app store. */
export function buyProduct(year: Year, time: number) {
  const { account } = choose(year, year.regulars);
  const { amount, productKey, productType, tomans } = choose(year, products);
  const channel = choose(year, ['web', 'myket', 'bazaar'] as const);
  // Repeated entries are weights: three orders in five are paid.
  const status = choose(year, ['paid', 'paid', 'paid', 'failed', 'expired'] as const);
  const isPaid = status === 'paid';
  const updatedAt = iso(time + (status === 'expired' ? 30 : 2) * 60_000);
  const gatewayResult = isPaid ? 'paid' : status === 'failed' ? 'cancelled' : null;
  year.rows.put('orders', {
    id: randomBytes(16).toString('hex'),
    userId: account.id,
    channel,
    productType,
    productKey,
    amountRials: tomans * 10,
    status,
    gatewayResult: channel === 'web' ? gatewayResult : null,
    purchaseToken: isPaid && channel !== 'web' ? `${channel}:${randomBytes(12).toString('hex')}` : null,
    createdAt: iso(time),
    updatedAt,
    paidAt: isPaid ? updatedAt : null,
  });
  if (!isPaid) return;
  if (productType === 'gems') account.gem += amount;
  else {
    // A running subscription is prolonged from its end, an expired or missing one from now. With
    // 10 days left, 30 more end 40 days from now. `|| 0` catches the NaN of a date that cannot be
    // parsed.
    const from = Math.max(time, Date.parse(account.subscriptionUntil ?? '') || 0);
    account.subscriptionUntil = iso(from + amount * dayMs);
  }
}

/** Whoever buys an item also wears it. */
export function buyItem(year: Year, time: number) {
  const userId = choose(year, year.regulars).account.id;
  const { gameSlug, id: itemId, slot } = choose(year, soldItems);
  // The id joins user and item, so buying the same item again replaces the row through the upsert
  // in `put`.
  const owned = { id: `${userId}:${itemId}`, userId, itemId, isEffectPending: false, createdAt: iso(time) };
  year.rows.put('ownedItems', owned);
  // One row for each user, game and slot: a newer item for the slot takes the place of the older
  // one.
  year.rows.put('itemSelections', { id: `${userId}:${gameSlug}:${slot}`, userId, gameSlug, slot, itemId });
}
