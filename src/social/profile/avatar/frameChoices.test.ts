/*
 * Checks which frames are listed, in what order and with which lock, as the inventory, the shop's
 * list and the subscription vary.
 */
import { expect, it } from 'vitest';
import { avatarFrameGameSlug, iceFrameItemId, lavaFrameItemId } from '#rules/items.ts';
import { listFrameChoices } from './frameChoices.ts';

const slot = 'avatar_frame';
const owned = (id: string) => ({ id, name: `my ${id}`, slot, selected: false });
/**
 * The price and game are filler here; the cases vary just the id and whether the shop reports the
 * item as owned.
 */
const offered = (id: string, isOwned = false) => ({
  id,
  name: `shop ${id}`,
  slot,
  gameSlug: avatarFrameGameSlug,
  priceGems: 80,
  owned: isOwned,
});

it('offers what the user wears, owns or can buy, and says what is locked', () => {
  const locksOf = (...given: Parameters<typeof listFrameChoices>) =>
    listFrameChoices(...given).map(({ id, lock }) => [id, lock]);
  // With neither list loaded, frames known only by their items are left out instead of shown
  // without a name.
  expect(locksOf(undefined, undefined, false)).toEqual([
    ['default', undefined],
    ['premium', 'اشتراک ویژه'],
  ]);
  const inventory = { items: [owned(lavaFrameItemId)], selections: {} };
  // The ice frame is for sale but not owned, hence locked; the lava frame is owned and needs no
  // shop entry.
  expect(locksOf(inventory, [offered(iceFrameItemId)], true)).toEqual([
    ['default', undefined],
    ['premium', undefined],
    [iceFrameItemId, 'در فروشگاه'],
    [lavaFrameItemId, undefined],
  ]);
  // Just bought: the shop's list is newer than the inventory.
  const [, , bought] = listFrameChoices(inventory, [offered(iceFrameItemId, true)], true);
  // The inventory lacks this frame, so the name comes from the shop, and its owned flag alone
  // removes the lock.
  expect(bought).toEqual({ id: iceFrameItemId, name: `shop ${iceFrameItemId}` });
});
