/*
 * Turns a shop item into editable form state and back into a patch. The price stays text while it
 * is edited and is parsed on reading; a string result is a message for the user, so callers must
 * check the type before sending.
 */
import type { AdminShopItem, AdminShopItemPatch } from '#rules/records/staffContent.ts';
import { readWholeNumber } from '../lists/wholeNumber.ts';

export interface ShopItemDraft {
  itemId: string;
  name: string;
  /** As typed. */
  priceGems: string;
  isActive: boolean;
}

export const shopItemDraft = ({ id, isActive, name, priceGems }: AdminShopItem): ShopItemDraft => ({
  itemId: id,
  name,
  priceGems: String(priceGems),
  isActive,
});

/** What is sent, or the reason why the draft cannot be. */
export function readShopItemDraft({ isActive, ...draft }: ShopItemDraft): AdminShopItemPatch | string {
  // Trimmed before the check, so a name of spaces counts as empty.
  const name = draft.name.trim();
  if (!name) return 'نام آیتم نمی‌تواند خالی باشد';
  const priceGems = readWholeNumber(draft.priceGems);
  if (priceGems === null) return 'قیمت جم باید عدد صحیح بزرگ‌تر از صفر باشد';
  return { name, priceGems, isActive };
}
