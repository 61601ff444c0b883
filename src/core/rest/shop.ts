/*
 * Covers the item shop: listing, buying, gifting, the inventory of a game and the choice of a
 * look. Reveals take two calls: the pending list is read first, then each item is reported by its
 * id once its effect was shown.
 */
import type { UserId } from '#rules/records/ids.ts';
import { callApi } from './client.ts';

export const getShopGameItems = (token: string) => callApi('GET', '/shop/game-items', { token });

/**
 * The price goes into the query string and the item id into the path; the request has no body.
 */
export const postShopGameItemPurchase = (token: string, itemId: string, price: number) =>
  callApi('POST', '/shop/game-items/:itemId/purchase', { token, params: { itemId }, query: { price } });

/** Granted items whose reveal has not been shown yet. */
export const getShopGameItemsPendingEffects = (token: string) =>
  callApi('GET', '/shop/game-items/pending-effects', { token });

export const postShopGameItemEffectShown = (token: string, itemId: string) =>
  callApi('POST', '/shop/game-items/:itemId/effect-shown', { token, params: { itemId } });

/**
 * Unlike a purchase, a gift sends no price, only the receiver.
 */
export const postShopGameItemGift = (token: string, itemId: string, receiverId: UserId) =>
  callApi('POST', '/shop/game-items/:itemId/gift', { token, params: { itemId }, body: { receiverId } });

export const getShopGameItemsInventory = (token: string, gameSlug: string) =>
  callApi('GET', '/shop/game-items/inventory', { token, query: { gameSlug } });

/** A null item selects the game's default look. */
export const postShopGameItemsSelect = (
  token: string,
  body: { gameSlug: string; slot: string; itemId: string | null },
) => callApi('POST', '/shop/game-items/select', { token, body });
