/*
 * Tests how a typed item draft is read and how an item's game and slot are worded.
 */
import { expect, test } from 'vitest';
import { describeShopItemLine } from './itemLabels.ts';
import { readShopItemDraft, type ShopItemDraft } from './shopItemDraft.ts';

const priceRefusal = 'قیمت جم باید عدد صحیح بزرگ‌تر از صفر باشد';

/**
 * Each row holds the fields that differ from the base draft, then the expected patch or refusal.
 */
const drafts: [Partial<ShopItemDraft>, object | string][] = [
  [{ priceGems: '12' }, { name: 'ستاره', priceGems: 12, isActive: false }],
  [{ name: ' ' }, 'نام آیتم نمی‌تواند خالی باشد'],
  [{ priceGems: '0' }, priceRefusal],
  [{ priceGems: '-3' }, priceRefusal],
  [{ priceGems: '2.5' }, priceRefusal],
  [{ priceGems: '' }, priceRefusal],
];
test.each(drafts)('%o is read as %o', (change, result) => {
  // The spaces around the name show that it is trimmed; `itemId` must be absent from the patch, as
  // `toEqual` would report it.
  const draft = { itemId: 'disc', name: ' ستاره ', priceGems: '5', isActive: false };
  expect(readShopItemDraft({ ...draft, ...change })).toEqual(result);
});

// The last row has no labels and falls back to the raw slug and slot.
test.each([
  ['football', 'disc', 'فوتبال · مهره'],
  ['chess', 'skin', 'شطرنج · اسکین'],
  ['chess', 'board', 'شطرنج · اسکین'],
  ['profile', 'avatar_frame', 'نمایه · فریم آواتار'],
  ['ludo', 'dice', 'ludo · dice'],
])('%s, %s', (gameSlug, slot, line) => {
  expect(describeShopItemLine({ gameSlug, slot })).toBe(line);
});
