import { randomUUID } from 'node:crypto';
import { gameCatalogue } from '#rules/catalogue.ts';
import { catalogueItems, defaultCardsItemId } from '#rules/items.ts';
import type { Store } from '../store.ts';

/** Adds games that are missing in the store and leaves existing ones, which staff may have changed. */
export function seedGames(store: Store) {
  for (const { name, slug, status, superVip, vip } of Object.values(gameCatalogue)) {
    if (!store.games.first('slug', slug))
      store.games.put({ id: randomUUID(), slug, name, status, vip, superVip });
  }
}

/** Level, player level, level in each game, games. */
const castleLevels: [level: number, playerLevel: number, gameLevel: number, slugs: string[]][] = [
  [2, 2, 2, ['tic_tac_toe', 'quoridor']],
  [3, 4, 3, ['chess', 'quoridor', 'football']],
  [4, 6, 4, ['chess', 'hokm_pasoor', 'football', 'billiards']],
];

/** Items that are not for sale are the rewards, two for each level. */
export function seedCastle(store: Store) {
  const rewards = catalogueItems
    .filter(({ id, isActive }) => !isActive && id !== defaultCardsItemId)
    .map(({ id }) => id);
  for (const [index, [level, requiredPlayerLevel, gameLevel, slugs]] of castleLevels.entries()) {
    const games = slugs.flatMap((slug) => store.games.first('slug', slug) ?? []);
    store.castleUpgrades.put({
      id: randomUUID(),
      level,
      requiredPlayerLevel,
      requiredScores: Object.fromEntries(games.map(({ id }) => [id, gameLevel])),
      rewardItemIds: rewards.slice(index * 2, index * 2 + 2),
    });
  }
}
