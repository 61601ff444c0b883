/*
 * Works out what the player's next castle level demands and carries out the upgrade. The
 * requirements are computed in one place: `upgradeCastle` calls `castleRequirements` again instead
 * of relying on what a client was shown earlier, and takes the new level and the rewards from the
 * same result. The account and its rewards are then written together in one store change.
 */
import { levelForXp } from '#rules/experience.ts';
import { findCatalogueItem } from '#rules/items.ts';
import type { CastleRequirements, CastleUpgradeResult } from '#rules/records/progression.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import { grantItem, itemEffect } from '../shop/items.ts';
import type { User } from '../store/accounts.ts';
import { scoreKey } from '../store/games.ts';

const compareLevels = (userLevel: number, requiredLevel: number) => ({
  userLevel,
  requiredLevel,
  hasEnoughLevel: userLevel >= requiredLevel,
});

/**
 * Finds only the level directly above the current one. With levels 1, 2 and 4 in the store, a
 * castle at level 2 would count as finished.
 */
function nextUpgrade({ store }: ServerContext, user: Readonly<User>) {
  return [...store.castleUpgrades.all()].find(({ level }) => level === user.castleLevel + 1);
}

export function castleRequirements(context: ServerContext, user: Readonly<User>): CastleRequirements {
  const { store } = context;
  const upgrade = nextUpgrade(context, user);
  if (!upgrade) return { isMaxLevel: true, nextLevel: user.castleLevel, items: [], playerLevel: null };
  // A required game that is no longer in the store drops out of the requirements, so it cannot
  // block the upgrade. A player without a score in a game is rated at 0 XP.
  const items = Object.entries(upgrade.requiredScores).flatMap(([gameId, requiredLevel]) => {
    const game = store.games.get(gameId);
    if (!game) return [];
    const userLevel = levelForXp(store.gameScores.get(scoreKey(user.id, gameId))?.score ?? 0);
    return [{ gameId, slug: game.slug, gameName: game.name, ...compareLevels(userLevel, requiredLevel) }];
  });
  const { requiredPlayerLevel } = upgrade;
  return {
    isMaxLevel: false,
    nextLevel: upgrade.level,
    items,
    playerLevel:
      requiredPlayerLevel === null ? null : compareLevels(levelForXp(user.xp), requiredPlayerLevel),
    rewardItems: upgrade.rewardItemIds.flatMap((itemId) => {
      const item = findCatalogueItem(itemId);
      return item ? [itemEffect(store, item)] : [];
    }),
  };
}

/** The client's upgrade dialog shows the rewards, so they need no separate reveal. */
export function upgradeCastle(context: ServerContext, user: Readonly<User>): CastleUpgradeResult {
  const { store } = context;
  const { isMaxLevel, items, nextLevel, playerLevel, rewardItems = [] } = castleRequirements(context, user);
  if (isMaxLevel) throw new Refusal('قلعه شما در آخرین سطح است.', 409);
  // A null `playerLevel` means that the upgrade asks for no player level, so it is left out of the
  // check. With no requirements at all, `every` is true and the upgrade goes ahead.
  if (![...items, ...(playerLevel ? [playerLevel] : [])].every(({ hasEnoughLevel }) => hasEnoughLevel)) {
    throw new Refusal('هنوز به سطح‌های مورد نیاز نرسیده‌اید.', 409);
  }
  store.change(() => {
    // This writes the whole account from `user`, so the caller must pass the current record.
    store.users.put({ ...user, castleLevel: nextLevel });
    for (const { id } of rewardItems) grantItem(context, user.id, id, false);
  });
  return { success: true, newLevel: nextLevel, rewardItems };
}
