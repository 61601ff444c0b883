/*
 * Lets staff read and edit the shop's offers. Which items exist is fixed by the catalogue; an edit
 * stores name, price and activity under the item's id, and `adminShopItem` joins the present offer
 * with the catalogue's own fields.
 */
import { z } from 'zod';
import { type CatalogueItem, catalogueItems, findCatalogueItem } from '#rules/items.ts';
import type { AdminShopItem } from '#rules/records/staffContent.ts';
import { Refusal } from '../refusal.ts';
import { offerOf } from '../shop/items.ts';
import type { Store } from '../store.ts';

const longestName = 60;
const highestPrice = 1_000_000;

/**
 * Names are trimmed before their length is checked, so spaces alone are refused as empty. A price
 * may be 1 to 1,000,000, both included.
 */
export const shopItemPatch = z.object({
  name: z.string().trim().min(1, 'نام آیتم نمی‌تواند خالی باشد').max(longestName, 'نام آیتم طولانی است'),
  priceGems: z
    .int('قیمت جم باید عدد صحیح بزرگ‌تر از صفر باشد')
    .min(1, 'قیمت جم باید عدد صحیح بزرگ‌تر از صفر باشد')
    .max(highestPrice, 'قیمت جم خیلی زیاد است'),
  isActive: z.boolean(),
});

export function adminShopItem(store: Store, item: CatalogueItem): AdminShopItem {
  const { assetKey, gameSlug, slot } = item;
  return { ...offerOf(store, item), gameSlug, slot, assetKey };
}

export const listAdminShopItems = (store: Store) => catalogueItems.map((item) => adminShopItem(store, item));

export function editShopItem(
  store: Store,
  itemId: string,
  patch: z.infer<typeof shopItemPatch>,
): AdminShopItem {
  // Looked up before anything is written, so no offer is stored for an id outside the catalogue.
  const item = findCatalogueItem(itemId);
  if (!item) throw new Refusal('Item not found', 404);
  store.shopOffers.put({ id: item.id, ...patch });
  return adminShopItem(store, item);
}
