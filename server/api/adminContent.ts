/*
 * Connects the admin calls for games, shop items and castle levels to the functions that list and
 * change them. Each body passes its schema before the store is touched, and the id from the path
 * goes on as it is, so an unknown id is for the edit function to handle. Games and shop items can
 * be edited here but not added; castle levels can be both.
 */
import {
  addCastleUpgrade,
  castleUpgradeBody,
  editCastleUpgrade,
  listCastleUpgrades,
  newCastleUpgradeBody,
} from '../staff/castleLevels.ts';
import { editGame, gamePatch, listAdminGames } from '../staff/games.ts';
import { editShopItem, listAdminShopItems, shopItemPatch } from '../staff/shopItems.ts';
import type { RouteFamily } from './api.ts';

/** Games, shop items and castle levels, as staff set them. */
export const adminContent: RouteFamily = (api, { store }) => {
  api.admin('GET', '/admin/games', () => listAdminGames(store));
  api.admin('PATCH', '/admin/games/:gameId', ({ body, param }) =>
    editGame(store, param('gameId'), body(gamePatch)),
  );

  api.admin('GET', '/admin/game-items', () => listAdminShopItems(store));
  api.admin('PATCH', '/admin/game-items/:itemId', ({ body, param }) =>
    editShopItem(store, param('itemId'), body(shopItemPatch)),
  );

  api.admin('GET', '/admin/castle-upgrades', () => listCastleUpgrades(store));
  api.admin('POST', '/admin/castle-upgrades', ({ body }) =>
    addCastleUpgrade(store, body(newCastleUpgradeBody)),
  );
  api.admin('PATCH', '/admin/castle-upgrades/:upgradeId', ({ body, param }) =>
    editCastleUpgrade(store, param('upgradeId'), body(castleUpgradeBody)),
  );
};
