/*
 * Types subscription look-ups and three parallel purchase flows. In each flow a create call takes
 * a ProductChoice and answers with a PaymentOrder plus a paymentUrl or a sku. The matching
 * complete call answers with a CompletedOrder, given an orderId in the first flow and a
 * StorePurchaseProof in the other two.
 */
import type { UserId } from '../records/ids.ts';
import type {
  CompletedOrder,
  PaymentOrder,
  ProductChoice,
  StorePurchaseProof,
  SubscriptionStatus,
  SubscriptionStatusBatch,
} from '../records/shop.ts';

export interface PaymentRoutes {
  '/subscriptions/me': { GET: { answer: SubscriptionStatus } };
  /** At most 100 users. */
  '/subscriptions/status': { POST: { body: { userIds: UserId[] }; answer: SubscriptionStatusBatch } };

  '/payments/create': { POST: { body: ProductChoice; answer: PaymentOrder & { paymentUrl: string } } };
  '/payments/complete': { POST: { body: { orderId: string }; answer: CompletedOrder } };
  '/payments/myket/create': { POST: { body: ProductChoice; answer: PaymentOrder & { sku: string } } };
  '/payments/myket/complete': { POST: { body: StorePurchaseProof; answer: CompletedOrder } };
  '/payments/bazaar/create': { POST: { body: ProductChoice; answer: PaymentOrder & { sku: string } } };
  '/payments/bazaar/complete': { POST: { body: StorePurchaseProof; answer: CompletedOrder } };
}
