/*
 * Keeps the conditions and rewards of castle levels as staff edit them. Adding and editing both
 * pass through change, which checks the body against the games, the catalogue and the shop before
 * it stores anything, then answers with a record that has names filled in.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { findCatalogueItem } from '#rules/items.ts';
import type { CastleUpgrade } from '#rules/records/staffContent.ts';
import { Refusal } from '../refusal.ts';
import { offerOf } from '../shop/items.ts';
import type { CastleUpgrade as StoredUpgrade } from '../store/games.ts';
import type { Store } from '../store.ts';
import { adminShopItem } from './shopItems.ts';

const highestLevel = 1000;
/**
 * One range serves castle levels, player levels and game levels: whole numbers from 1 to 1000. No
 * condition is written as null or as a missing game, not as 0.
 */
const level = z.int().min(1).max(highestLevel);

/**
 * A reward that is listed twice is kept once, at its first place.
 */
export const castleUpgradeBody = z.object({
  requiredScores: z.record(z.string(), level),
  requiredPlayerLevel: level.nullable(),
  rewardItemIds: z.array(z.string()).transform((ids) => [...new Set(ids)]),
});
type Body = z.infer<typeof castleUpgradeBody>;

export const newCastleUpgradeBody = castleUpgradeBody.extend({ level });

/**
 * Stored ids whose game or item can no longer be found are left out of the record, but remain in
 * the store.
 */
function castleUpgradeRecord(store: Store, upgrade: Readonly<StoredUpgrade>): CastleUpgrade {
  const { id, level, requiredPlayerLevel, requiredScores, rewardItemIds } = upgrade;
  return {
    id,
    level,
    requiredPlayerLevel,
    gameRequirements: Object.entries(requiredScores).flatMap(([gameId, requiredLevel]) => {
      const game = store.games.get(gameId);
      return game ? [{ gameId, gameName: game.name, requiredLevel }] : [];
    }),
    rewardItems: rewardItemIds.flatMap((itemId) => {
      const item = findCatalogueItem(itemId);
      if (!item) return [];
      const { priceGems: _price, isActive: _isActive, ...reward } = adminShopItem(store, item);
      return [reward];
    }),
  };
}

/**
 * The spread makes a new array, since sort reorders in place.
 */
export const listCastleUpgrades = (store: Store) =>
  [...store.castleUpgrades.all()]
    .sort((one, other) => one.level - other.level)
    .map((upgrade) => castleUpgradeRecord(store, upgrade));

/** Items on sale cannot become rewards; a reward that was put on sale later may stay one. */
function checkBody(store: Store, { requiredScores, rewardItemIds }: Body, heldRewards: readonly string[]) {
  if (Object.keys(requiredScores).some((gameId) => !store.games.get(gameId))) {
    throw new Refusal('Game not found', 404);
  }
  for (const itemId of rewardItemIds) {
    const item = findCatalogueItem(itemId);
    if (!item) throw new Refusal('Item not found', 404);
    // A held reward passes even while on sale, so a level can be saved again after its reward went
    // to the shop. A new level holds none.
    if (offerOf(store, item).isActive && !heldRewards.includes(itemId)) {
      throw new Refusal('فقط آیتم‌های غیرفعال شاپ را می‌توان به عنوان جایزه قلعه انتخاب کرد', 409);
    }
  }
}

/**
 * The body replaces all three editable fields together; the id stays.
 */
function change(store: Store, upgrade: Readonly<StoredUpgrade>, body: Body): CastleUpgrade {
  checkBody(store, body, upgrade.rewardItemIds);
  return castleUpgradeRecord(store, store.castleUpgrades.put({ ...upgrade, ...body }));
}

/** The panel adds missing levels with an empty body, perhaps while another one has just filled them. */
export function addCastleUpgrade(store: Store, body: Body & { level: number }): CastleUpgrade {
  const held = [...store.castleUpgrades.all()].find(({ level }) => level === body.level);
  const isEmpty =
    body.requiredPlayerLevel === null &&
    Object.keys(body.requiredScores).length === 0 &&
    body.rewardItemIds.length === 0;
  // Without this, a late empty request would wipe the conditions that somebody has just saved.
  if (held && isEmpty) return castleUpgradeRecord(store, held);
  // A filled body for an existing level overwrites it under its old id. A new level starts with no
  // held rewards, so the sale check covers all of them. Lookup and put run without an await
  // between them, so two requests cannot both create the level.
  return change(store, held ?? { id: randomUUID(), ...body, rewardItemIds: [] }, body);
}

export function editCastleUpgrade(store: Store, upgradeId: string, body: Body): CastleUpgrade {
  const upgrade = store.castleUpgrades.get(upgradeId);
  if (!upgrade) throw new Refusal('این سطح قلعه پیدا نشد.', 404);
  return change(store, upgrade, body);
}
