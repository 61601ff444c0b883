/*
 * Registers the item shop's routes on the given api and leaves most of the work to
 * ../shop/items.ts. Two routes use store.ownedItems directly: one turns entries flagged
 * isEffectPending into effects, the other clears that flag once the client has shown the effect.
 */
import { z } from 'zod';
import { findCatalogueItem } from '#rules/items.ts';
import { Refusal } from '../refusal.ts';
import { buyItem, giveItem, itemEffect, listInventory, listShop, selectItem } from '../shop/items.ts';
import type { RouteFamily } from './api.ts';

/**
 * itemId may be null but must be present, since nullable, unlike optional, still requires the key.
 */
const selection = z.object({
  gameSlug: z.string().max(64),
  slot: z.string().max(64),
  itemId: z.string().max(64).nullable(),
});

export const shop: RouteFamily = (api, context) => {
  const { store } = context;

  api.user('GET', '/shop/game-items', ({ user }) => listShop(store, user.id));
  api.user('GET', '/shop/game-items/inventory', ({ query, user }) =>
    listInventory(context, user.id, query(z.object({ gameSlug: z.string() })).gameSlug),
  );
  api.user('POST', '/shop/game-items/select', ({ body, user }) => selectItem(context, user, body(selection)));
  api.user('GET', '/shop/game-items/pending-effects', ({ user }) =>
    store.ownedItems.find('user', user.id).flatMap(({ isEffectPending, itemId }) => {
      // An entry without a pending effect or without a catalogue item becomes an empty array,
      // which flatMap drops.
      const item = isEffectPending && findCatalogueItem(itemId);
      return item ? [itemEffect(store, item)] : [];
    }),
  );

  // Query values are text, so coerce turns "50" into 50; an absent price stays undefined.
  api.user('POST', '/shop/game-items/:itemId/purchase', ({ param, query, user }) =>
    buyItem(context, user, param('itemId'), query(z.object({ price: z.coerce.number().optional() })).price),
  );
  api.user('POST', '/shop/game-items/:itemId/gift', ({ body, param, session, user }) => {
    // Staff who act as a bot could give players what they may not give them otherwise.
    if (session.kind === 'bot') throw new Refusal('Forbidden', 403);
    return giveItem(context, user, param('itemId'), body(z.object({ receiverId: z.string() })).receiverId);
  });
  /** The client also reports items that it revealed at the purchase and that are not pending here. */
  api.user('POST', '/shop/game-items/:itemId/effect-shown', ({ param, user }) => {
    const owned = store.ownedItems.find('user', user.id).find(({ itemId }) => itemId === param('itemId'));
    // Writes a changed copy; a repeated report finds the flag already false and writes nothing.
    if (owned?.isEffectPending) store.ownedItems.put({ ...owned, isEffectPending: false });
    return {};
  });
};
