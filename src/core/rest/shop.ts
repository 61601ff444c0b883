import type { ItemEffect, ItemInventory, ItemPurchaseResult, ShopItem } from '#runtime/rules/records/shop.ts';
import { callApi } from './client.ts';
import { apiPath, withQuery } from './path.ts';

export const getShopGameItems = (token: string) => callApi<ShopItem[]>('GET', '/shop/game-items', { token });

export const postShopGameItemPurchase = (token: string, itemId: string) =>
  callApi<ItemPurchaseResult>('POST', apiPath`/shop/game-items/${itemId}/purchase`, { token });

/** Items that were granted and wait for their reveal. */
export const getShopGameItemsPendingEffects = (token: string) =>
  callApi<ItemEffect[]>('GET', '/shop/game-items/pending-effects', { token });

export const postShopGameItemEffectShown = (token: string, itemId: string) =>
  callApi<object>('POST', apiPath`/shop/game-items/${itemId}/effect-shown`, { token });

export const postShopGameItemGift = (token: string, itemId: string, receiverId: string) =>
  callApi<{ newGemCount: number; itemName: string }>('POST', apiPath`/shop/game-items/${itemId}/gift`, {
    token,
    body: { receiverId },
  });

export const getShopGameItemsInventory = (token: string, gameSlug: string) =>
  callApi<ItemInventory>('GET', withQuery('/shop/game-items/inventory', { gameSlug }), { token });

/** Null chooses the game's own look. */
export const postShopGameItemsSelect = (
  token: string,
  body: { gameSlug: string; slot: string; itemId: string | null },
) => callApi<{ itemId: string | null }>('POST', '/shop/game-items/select', { token, body });
