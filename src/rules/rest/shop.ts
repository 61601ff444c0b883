import type { UserId } from '../records/ids.ts';
import type { ItemEffect, ItemInventory, ItemPurchaseResult, ShopItem } from '../records/shop.ts';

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
}
