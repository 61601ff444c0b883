/*
 * Decides what a player can buy, give away, own and wear. The catalogue lists the items; the store
 * holds the offers, one ownedItems record for each player and item, and one itemSelections record
 * for each player, game and slot. Buying and giving run their checks first, then take the gems and
 * grant the item within one store.change. Selections are checked when they are made, and the
 * premium frame again whenever it is read.
 */
import { encodeItemGift } from '#rules/chatMarkup.ts';
import { avatarFrameGameSlug, type CatalogueItem, catalogueItems, findCatalogueItem } from '#rules/items.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ItemEffect, ItemInventory, ItemPurchaseResult, ShopItem } from '#rules/records/shop.ts';
import type { ServerContext } from '../context.ts';
import { hasSubscription, userOrRefuse } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import { announceMessage, postMessage } from '../social/directChat.ts';
import { areFriends } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import type { ShopOffer } from '../store/games.ts';
import type { Store } from '../store.ts';

/**
 * Flat price, whatever the item itself costs.
 */
const giftPriceGems = 10;

/**
 * As the id of the record it allows a player one copy of an item, and ownership is found with a
 * single get.
 */
const ownedKey = (userId: UserId, itemId: string) => `${userId}:${itemId}`;

/** Name, price and availability as staff set them; the rest is in the catalogue. */
export function offerOf(store: Store, { id, isActive, name, priceGems }: CatalogueItem): Readonly<ShopOffer> {
  // A stored offer replaces all four values together, so a later change of price or name in the
  // catalogue does not reach that item.
  return store.shopOffers.get(id) ?? { id, isActive, name, priceGems };
}

/**
 * The name follows the offer, so a renamed item appears alike in the shop, the inventory and
 * gifts.
 */
export function itemEffect(store: Store, item: CatalogueItem): ItemEffect {
  return { id: item.id, name: offerOf(store, item).name, gameSlug: item.gameSlug, slot: item.slot };
}

const ownsItem = (store: Store, userId: UserId, itemId: string) =>
  store.ownedItems.get(ownedKey(userId, itemId)) !== undefined;

/** `isEffectPending`: the client shall show the owner the reveal at the next opportunity. */
export function grantItem(
  { now, store }: ServerContext,
  userId: UserId,
  itemId: string,
  isEffectPending: boolean,
) {
  const id = ownedKey(userId, itemId);
  // A second grant keeps the first record with its date and its pending reveal. Callers refuse an
  // owned item before this, since they would otherwise charge for nothing.
  if (store.ownedItems.get(id)) return;
  store.ownedItems.put({ id, userId, itemId, isEffectPending, createdAt: new Date(now()).toISOString() });
}

function itemOrRefuse(itemId: string): CatalogueItem {
  const item = findCatalogueItem(itemId);
  if (!item) throw new Refusal('Item not found', 404);
  return item;
}

/**
 * Computes the balance from the user passed in and writes that whole record back, so the object
 * must be current when this is called. A price equal to the balance is accepted and leaves 0.
 * Callers run it before granting, so a refusal comes before anything is handed out.
 */
function spendGems(store: Store, user: Readonly<User>, price: number): number {
  if (user.gem < price) throw new Refusal('جم کافی ندارید.');
  return store.users.put({ ...user, gem: user.gem - price }).gem;
}

/** Items on sale, and those that the player owns: they can be given as gifts from here. */
export function listShop(store: Store, userId: UserId): ShopItem[] {
  return catalogueItems.flatMap((item) => {
    const { isActive, priceGems } = offerOf(store, item);
    const owned = ownsItem(store, userId, item.id);
    return isActive || owned ? [{ ...itemEffect(store, item), priceGems, owned }] : [];
  });
}

/** `agreedPrice` is what the buyer has seen; missing from older apps. */
export function buyItem(
  context: ServerContext,
  user: Readonly<User>,
  itemId: string,
  agreedPrice?: number,
): ItemPurchaseResult {
  const { store } = context;
  const item = itemOrRefuse(itemId);
  const { isActive, name, priceGems } = offerOf(store, item);
  // An item off sale gets the same answer as an unknown one.
  if (!isActive) throw new Refusal('Item not found', 404);
  if (ownsItem(store, user.id, itemId)) throw new Refusal('این آیتم را قبلاً خریده‌اید.', 409);
  // Any difference is refused, also a lower price: a buyer who saw 100 when the item now costs 80
  // is told the new price and must confirm again.
  if (agreedPrice !== undefined && agreedPrice !== priceGems) {
    throw new Refusal(`قیمت این آیتم تغییر کرده و اکنون ${priceGems} جم است.`, 409);
  }
  // One transaction, so that a crash leaves both the charge and the item, or neither.
  return store.change(() => {
    const newGemCount = spendGems(store, user, priceGems);
    grantItem(context, user.id, itemId, false);
    return { newGemCount, itemId, name, gameSlug: item.gameSlug, slot: item.slot };
  });
}

/** The giver keeps his own item; the friend gets another one of the same kind. */
export function giveItem(context: ServerContext, user: Readonly<User>, itemId: string, receiverId: UserId) {
  const { store } = context;
  const item = itemOrRefuse(itemId);
  const friend = userOrRefuse(store, receiverId);
  if (!areFriends(context, user.id, friend.id)) throw new Refusal('فقط به دوستان می‌توانید هدیه بدهید.', 403);
  // The key starts with the giver, so what counts is his own report about the friend.
  if (store.reports.get(`${user.id}:${friend.id}`)) throw new Refusal('این کاربر را گزارش کرده‌اید.', 403);
  if (!ownsItem(store, user.id, itemId)) throw new Refusal('این آیتم را ندارید.', 403);
  if (ownsItem(store, friend.id, itemId)) throw new Refusal('دوستتان این آیتم را دارد.', 409);
  const { name } = offerOf(store, item);
  const conversation = { self: user, friend, agentName: null };
  // The chat message is stored along with the charge and the item, so each paid gift has its
  // message.
  const { message, newGemCount } = store.change(() => {
    const gems = spendGems(store, user, giftPriceGems);
    grantItem(context, friend.id, itemId, true);
    return {
      newGemCount: gems,
      message: postMessage(context, conversation, encodeItemGift({ itemId, itemName: name })),
    };
  });
  // Comes after the transaction, so nobody is told of a gift that was not stored.
  announceMessage(context, message);
  return { newGemCount, itemName: name };
}

/**
 * One key for each slot, so a new selection replaces the previous one.
 */
const selectionKey = (userId: UserId, gameSlug: string, slot: string) => `${userId}:${gameSlug}:${slot}`;

/** The selected item of a slot; null for the default look, also when the subscription for a frame has ended. */
export function selectedItem({ now, store }: ServerContext, userId: UserId, gameSlug: string, slot: string) {
  const selected = store.itemSelections.get(selectionKey(userId, gameSlug, slot))?.itemId ?? null;
  const user = store.users.get(userId);
  // The stored selection stays, so the frame returns by itself once the subscription is renewed.
  return selected === 'premium' && !(user && hasSubscription(user, now())) ? null : selected;
}

export function listInventory(context: ServerContext, userId: UserId, gameSlug: string): ItemInventory {
  const { store } = context;
  const items = store.ownedItems.find('user', userId).flatMap(({ itemId }) => {
    const item = findCatalogueItem(itemId);
    // An owned item that the catalogue no longer contains is dropped here, like one of another
    // game.
    return item?.gameSlug === gameSlug ? [item] : [];
  });
  // Taken from the whole catalogue and not from the owned items, so a slot in which the player
  // owns nothing is still reported, normally with null.
  const slots = new Set(catalogueItems.filter((item) => item.gameSlug === gameSlug).map(({ slot }) => slot));
  const selections = Object.fromEntries(
    [...slots].map((slot) => [slot, selectedItem(context, userId, gameSlug, slot)]),
  );
  return {
    items: items.map((item) => {
      const { id, name, slot } = itemEffect(store, item);
      return { id, name, slot, selected: selections[slot] === id };
    }),
    selections,
  };
}

/** Avatar frames that are not shop items: one is free for all, one comes with the subscription. */
function mayWearFrame(user: Readonly<User>, itemId: string, now: number): boolean {
  return itemId === 'default' || (itemId === 'premium' && hasSubscription(user, now));
}

export function selectItem(
  { now, store }: ServerContext,
  user: Readonly<User>,
  { gameSlug, itemId, slot }: { gameSlug: string; slot: string; itemId: string | null },
) {
  const id = selectionKey(user.id, gameSlug, slot);
  // Among avatar frames 'default' is a frame that can be stored; in other games it means no
  // selection, the same as null.
  if (itemId === null || (itemId === 'default' && gameSlug !== avatarFrameGameSlug)) {
    store.itemSelections.delete(id);
    return { itemId: null };
  }
  const isFrame =
    gameSlug === avatarFrameGameSlug && slot === 'avatar_frame' && mayWearFrame(user, itemId, now());
  const item = findCatalogueItem(itemId);
  // Game and slot come from the request and must match the catalogue, or an owned item could be
  // put into a slot of another kind.
  const isOwn = item?.gameSlug === gameSlug && item.slot === slot && ownsItem(store, user.id, itemId);
  if (!isFrame && !isOwn) throw new Refusal('Item not found', 404);
  store.itemSelections.put({ id, userId: user.id, gameSlug, slot, itemId });
  return { itemId };
}
