/*
 * Tells who has a subscription and takes orders for gems and subscriptions through the web gateway
 * or a phone's store. Each purchase has two steps: a create call makes an order for a channel, and
 * a complete call names that order, with the store's proof of purchase on a phone. Prices, checks
 * and credits are left to shop/payments.ts, which is always given the caller's id.
 */
import { z } from 'zod';
import { avatarFrameGameSlug } from '#rules/items.ts';
import type { SubscriptionStatusBatch } from '#rules/records/shop.ts';
import { hasSubscription } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import { selectedItem } from '../shop/items.ts';
import { completeStoreOrder, completeWebOrder, createOrder } from '../shop/payments.ts';
import type { RouteFamily } from './api.ts';

/**
 * Any text passes as productKey here; whether such a product exists is decided in createOrder.
 */
const choice = z.object({ productType: z.enum(['gems', 'subscription']), productKey: z.string() });
const proof = z.object({
  orderId: z.string(),
  tokenId: z.string().min(1).max(500),
  purchaseData: z.string().max(10_000),
  signature: z.string().max(2000),
});

const ordersPerHour = 60;

export const payments: RouteFamily = (api, context) => {
  const { now, outside, store } = context;

  api.user('GET', '/subscriptions/me', ({ user }) => ({
    active: hasSubscription(user, now()),
    expiresAt: user.subscriptionUntil,
  }));

  /** A POST that only reads: the list of ids is too long for a URL. */
  api.user(
    'POST',
    '/subscriptions/status',
    ({ body }): SubscriptionStatusBatch => {
      const { userIds } = body(z.object({ userIds: z.array(z.string()).min(1).max(100) }));
      // Unknown ids drop out, so they are missing from both maps of the answer instead of failing
      // the whole batch.
      const users = userIds.flatMap((id) => store.users.get(id) ?? []);
      return {
        statuses: Object.fromEntries(users.map((user) => [user.id, hasSubscription(user, now())])),
        avatarFrameSelections: Object.fromEntries(
          users.map(({ id }) => [id, selectedItem(context, id, avatarFrameGameSlug, 'avatar_frame')]),
        ),
      };
    },
    { duringTimeout: true },
  );

  /** Returns a path, so the gateway opens on the page's own origin: the server has several. */
  api.user(
    'POST',
    '/payments/create',
    ({ body, user }) => {
      // Without the test gateway no web order is created at all.
      if (!outside.hasTestGateway) throw new Refusal('درگاه پرداخت در دسترس نیست.', 409);
      const { id } = createOrder(context, user.id, 'web', body(choice));
      return { orderId: id, paymentUrl: `/pay/${id}` };
    },
    { mostPerHour: ordersPerHour },
  );
  api.user('POST', '/payments/complete', ({ body, user }) =>
    completeWebOrder(context, user.id, body(z.object({ orderId: z.string() })).orderId),
  );

  // Registers one pair of routes per store. The channel comes from this list and not from a URL
  // parameter, so no other name can reach createOrder or completeStoreOrder.
  for (const channel of ['myket', 'bazaar'] as const) {
    api.user(
      'POST',
      `/payments/${channel}/create`,
      ({ body, user }) => {
        const { id, productKey } = createOrder(context, user.id, channel, body(choice));
        // The product key doubles as the sku that the phone hands to its store.
        return { orderId: id, sku: productKey };
      },
      { mostPerHour: ordersPerHour },
    );
    api.user('POST', `/payments/${channel}/complete`, ({ body, user }) =>
      completeStoreOrder(context, user.id, channel, body(proof)),
    );
  }
};
