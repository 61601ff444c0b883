import type { UserHandle, UserId } from '../records/ids.ts';
import type {
  CompletedOrder,
  ItemEffect,
  ItemInventory,
  ItemPurchaseResult,
  PaymentOrder,
  ProductChoice,
  ReferralSummary,
  ShopItem,
  StorePurchaseProof,
  SubscriptionStatus,
  SubscriptionStatusBatch,
} from '../records/shop.ts';

/** Routes for items, payments and invitations. */
export interface ShopRoutes {
  '/shop/game-items': { GET: { answer: ShopItem[] } };
  '/shop/game-items/inventory': { GET: { query: { gameSlug: string }; answer: ItemInventory } };
  '/shop/game-items/select': {
    /** A null item selects the game's default look. */
    POST: {
      body: { gameSlug: string; slot: string; itemId: string | null };
      answer: { itemId: string | null };
    };
  };
  /** Granted items whose reveal has not been shown yet. */
  '/shop/game-items/pending-effects': { GET: { answer: ItemEffect[] } };
  /** `price`: the gems that the buyer has agreed to; the server refuses when the item costs something else by now. */
  '/shop/game-items/:itemId/purchase': {
    POST: { query: { price?: number }; answer: ItemPurchaseResult };
  };
  '/shop/game-items/:itemId/gift': {
    POST: { body: { receiverId: UserId }; answer: { newGemCount: number; itemName: string } };
  };
  '/shop/game-items/:itemId/effect-shown': { POST: { answer: object } };

  '/subscriptions/me': { GET: { answer: SubscriptionStatus } };
  /** At most 100 users. */
  '/subscriptions/status': { POST: { body: { userIds: UserId[] }; answer: SubscriptionStatusBatch } };

  '/payments/create': { POST: { body: ProductChoice; answer: PaymentOrder & { paymentUrl: string } } };
  '/payments/complete': { POST: { body: { orderId: string }; answer: CompletedOrder } };
  '/payments/myket/create': { POST: { body: ProductChoice; answer: PaymentOrder & { sku: string } } };
  '/payments/myket/complete': { POST: { body: StorePurchaseProof; answer: CompletedOrder } };
  '/payments/bazaar/create': { POST: { body: ProductChoice; answer: PaymentOrder & { sku: string } } };
  '/payments/bazaar/complete': { POST: { body: StorePurchaseProof; answer: CompletedOrder } };

  '/referrals/summary': { GET: { answer: ReferralSummary } };
  '/referrals/code': { POST: { body: { code: string }; answer: { referredBy: { userId: UserHandle } } } };
  /** `invites` is the number of invitations that the claimed reward requires. */
  '/referrals/claim': {
    POST: { body: { invites: number }; answer: { newGemCount: number; gemsAwarded: number } };
  };
}
