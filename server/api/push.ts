/*
 * Hands out the public key for web push and keeps the browser subscriptions of each user. A
 * subscription is stored under its endpoint, so one browser has one record whoever is signed in.
 */
import { z } from 'zod';
import { isPublicUrl } from '../outside/publicAddress.ts';
import type { RouteFamily } from './api.ts';

/**
 * Shared by both routes, but only saving also demands a public URL, as deleting merely looks the
 * text up.
 */
const endpoint = z.string().max(2000);
const subscription = z.object({
  endpoint: endpoint.refine(isPublicUrl),
  keys: z.object({ p256dh: z.string().max(200), auth: z.string().max(100) }),
});

/** A push message goes to each of them. */
const mostBrowsers = 10;

export const push: RouteFamily = (api, { outside, store }) => {
  api.user('GET', '/push/vapid-public-key', () => ({ publicKey: outside.pushPublicKey }));

  /** Called after every sign-in: a browser's subscription belongs to the account that signed in last. */
  api.user(
    'POST',
    '/push/web-subscription',
    ({ body, session, user }) => {
      const { endpoint: id, keys } = body(subscription);
      store.change(() => {
        // Replaces any record with this endpoint, which moves the browser to the current account
        // and session.
        store.pushSubscriptions.put({ id, keys, userId: user.id, sessionId: session.id });
        // With 12 subscriptions, slice(0, -10) yields the first 2 for deletion; with 10 or fewer
        // it yields none.
        for (const old of store.pushSubscriptions.find('user', user.id).slice(0, -mostBrowsers)) {
          store.pushSubscriptions.delete(old.id);
        }
      });
      return {};
    },
    { duringTimeout: true },
  );

  api.user(
    'DELETE',
    '/push/web-subscription',
    ({ body, user }) => {
      const found = store.pushSubscriptions.get(body(z.object({ endpoint })).endpoint);
      // An endpoint that is unknown or belongs to another account is left alone, and the answer is
      // the same.
      if (found?.userId === user.id) store.pushSubscriptions.delete(found.id);
      return {};
    },
    { duringTimeout: true },
  );
};
