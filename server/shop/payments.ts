import { randomBytes } from 'node:crypto';
import type { UserId } from '#rules/records/ids.ts';
import type { CompletedOrder, ProductChoice, StorePurchaseProof } from '#rules/records/shop.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Order } from '../store/games.ts';

const dayMs = 86_400_000;
const orderLifeMs = 30 * 60_000;
/** Time that a buyer gets for his way through the gateway. */
const paymentMs = 5 * 60_000;
const expiryCheckMs = 60_000;
const rialsPerToman = 10;

interface Product {
  type: ProductChoice['productType'];
  /** Number of gems, or days of the subscription. */
  amount: number;
  tomans: number;
}

const products: Record<string, Product> = {
  gems_80: { type: 'gems', amount: 80, tomans: 89_000 },
  gems_260: { type: 'gems', amount: 260, tomans: 219_000 },
  gems_550: { type: 'gems', amount: 550, tomans: 399_000 },
  gems_1200: { type: 'gems', amount: 1200, tomans: 799_000 },
  gems_2500: { type: 'gems', amount: 2500, tomans: 1_499_000 },
  gems_5500: { type: 'gems', amount: 5500, tomans: 2_990_000 },
  sub_30: { type: 'subscription', amount: 30, tomans: 45_000 },
  sub_90: { type: 'subscription', amount: 90, tomans: 80_000 },
  sub_180: { type: 'subscription', amount: 180, tomans: 120_000 },
};

export function describeProduct(productKey: string): string {
  const product = Object.hasOwn(products, productKey) ? products[productKey] : undefined;
  if (!product) return productKey;
  return product.type === 'gems' ? `${product.amount} جم` : `اشتراک ${product.amount} روزه`;
}

/** Order ids are unguessable: whoever knows one may open its payment page. */
export function createOrder(
  { now, store }: ServerContext,
  userId: UserId,
  channel: Order['channel'],
  { productKey, productType }: ProductChoice,
): Readonly<Order> {
  const product = Object.hasOwn(products, productKey) ? products[productKey] : undefined;
  if (product?.type !== productType) throw new Refusal('این محصول وجود ندارد.');
  const createdAt = new Date(now()).toISOString();
  return store.orders.put({
    id: randomBytes(16).toString('hex'),
    userId,
    channel,
    productType,
    productKey,
    amountRials: product.tomans * rialsPerToman,
    status: 'pending',
    gatewayResult: null,
    purchaseToken: null,
    createdAt,
    updatedAt: createdAt,
    paidAt: null,
  });
}

export function addSubscription(user: Readonly<User>, days: number, now: number): User {
  const start = Math.max(now, user.subscriptionUntil ? Date.parse(user.subscriptionUntil) : 0);
  return { ...user, subscriptionUntil: new Date(start + days * dayMs).toISOString() };
}

/** Grants the purchase and stores the order's new state in one transaction. */
function deliver(
  { now, store }: ServerContext,
  order: Readonly<Order>,
  purchaseToken: string | null,
): CompletedOrder {
  store.change(() => {
    const user = store.users.get(order.userId);
    const product = products[order.productKey];
    if (!user || !product) throw new Refusal('User not found', 404);
    const isGems = product.type === 'gems';
    store.users.put(
      isGems ? { ...user, gem: user.gem + product.amount } : addSubscription(user, product.amount, now()),
    );
    const paidAt = new Date(now()).toISOString();
    store.orders.put({ ...order, status: 'paid', purchaseToken, paidAt, updatedAt: paidAt });
  });
  return { orderId: order.id, status: 'paid' };
}

function close({ now, store }: ServerContext, order: Readonly<Order>, status: 'failed' | 'expired') {
  return store.orders.put({ ...order, status, updatedAt: new Date(now()).toISOString() });
}

const expiresAt = ({ createdAt }: Readonly<Order>) => Date.parse(createdAt) + orderLifeMs;

/** Whether the gateway may still report a result. A buyer who opened it in time may pay after the order has expired. */
export const isUndecided = (order: Readonly<Order>) =>
  order.channel === 'web' &&
  (order.status === 'pending' || order.status === 'expired') &&
  order.gatewayResult === null;

/** Whether the buyer may open the gateway. */
export const canOpenGateway = (order: Readonly<Order>, now: number) =>
  isUndecided(order) && expiresAt(order) > now;

/**
 * Whether a user who was connected from `cameAt` to `leftAt` may still be at the gateway, or on his way back from it: then
 * he has made an order during that time, which was not settled when he left.
 */
export const isAtGateway = (
  { now, store }: ServerContext,
  userId: UserId,
  { cameAt, leftAt }: { cameAt: number; leftAt: number },
) =>
  store.orders.find('user', userId).some(({ channel, createdAt, status, updatedAt }) => {
    const madeAt = Date.parse(createdAt);
    const wasOpen = status === 'pending' || Date.parse(updatedAt) > leftAt;
    return channel === 'web' && madeAt >= cameAt && madeAt + paymentMs > now() && wasOpen;
  });

/** Closes the order once its result is known, and returns its status. */
export function settleOrder(context: ServerContext, order: Readonly<Order>): Order['status'] {
  if (order.status === 'paid' || order.status === 'failed') return order.status;
  if (order.gatewayResult === 'paid') {
    deliver(context, order, null);
    return 'paid';
  }
  if (order.gatewayResult === 'cancelled') return close(context, order, 'failed').status;
  const isAbandoned = order.status === 'pending' && expiresAt(order) <= context.now();
  return isAbandoned ? close(context, order, 'expired').status : order.status;
}

/** Closes the orders whose buyers have left the gateway or the store without a result. */
export function expireOrders(context: ServerContext) {
  const { now, store } = context;
  store.change(() => {
    for (const order of store.orders.find('list', 'open')) {
      if (order.gatewayResult === null && expiresAt(order) <= now()) close(context, order, 'expired');
    }
  });
}

export const startOrderExpiry = (context: ServerContext) =>
  context.alarms.repeat('expired orders', expiryCheckMs, () => expireOrders(context));

function ownOrder({ store }: ServerContext, userId: UserId, orderId: string, channel: Order['channel']) {
  const order = store.orders.get(orderId);
  if (order?.userId !== userId || order.channel !== channel) throw new Refusal('سفارش پیدا نشد.', 404);
  return order;
}

/** Asks the gateway for the result; the URL that the buyer returned with is not trusted. Can be called repeatedly. */
export function completeWebOrder(context: ServerContext, userId: UserId, orderId: string): CompletedOrder {
  return { orderId, status: settleOrder(context, ownOrder(context, userId, orderId, 'web')) };
}

/** Every 2xx answer makes the phone consume the purchase, so only a settled proof gets one. */
export async function completeStoreOrder(
  context: ServerContext,
  userId: UserId,
  channel: 'myket' | 'bazaar',
  { orderId, ...proof }: StorePurchaseProof,
): Promise<CompletedOrder> {
  const { outside, store } = context;
  ownOrder(context, userId, orderId, channel);
  const productKey = await outside.verifyPurchase(channel, proof);
  const order = ownOrder(context, userId, orderId, channel);
  if (productKey !== order.productKey) throw new Refusal('اطلاعات خرید معتبر نیست.');
  const purchaseToken = `${channel}:${proof.tokenId}`;
  const credited = store.orders.last('purchaseToken', purchaseToken);
  if (credited) {
    if (credited.id === orderId) return { orderId, status: 'paid' };
    // A paid order must keep its own token, or that one could be credited again.
    if (order.status === 'pending') close(context, order, 'failed');
    // With "paid" the phone would treat its next purchase as already done.
    return { orderId, status: 'already_credited', message: 'این خرید قبلاً ثبت شده است.' };
  }
  if (order.status === 'paid') throw new Refusal('این سفارش قبلاً پرداخت شده است.', 409);
  return deliver(context, order, purchaseToken);
}
