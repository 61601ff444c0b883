import type { WebPushSubscriptionRecord } from '../records/account.ts';

export interface PushRoutes {
  /** An empty key means that push is disabled. */
  '/push/vapid-public-key': { GET: { answer: { publicKey: string } } };
  '/push/web-subscription': {
    POST: { body: WebPushSubscriptionRecord; answer: object };
    DELETE: { body: { endpoint: string }; answer: object };
  };
}
