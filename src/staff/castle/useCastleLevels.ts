/*
 * Loads what the castle level editor needs and keeps it current after a save. Upgrades, games and
 * shop items are fetched together, then levels that have a picture but no record are created on
 * the server before the content is handed out. Saved records are merged into the held data without
 * another fetch.
 */
import {
  getAdminCastleUpgrades,
  getAdminGameItems,
  getAdminGames,
  postAdminCastleUpgrades,
} from '#core/rest/staff/adminContent.ts';
import { castleImageLevels } from '#cosmetics/castleImages.ts';
import type { AdminGameRecord, AdminShopItem, CastleUpgrade } from '#rules/records/staffContent.ts';
import { useStaffData } from '../lists/useStaffData.ts';

export interface CastleContent {
  /** Sorted by level. */
  upgrades: CastleUpgrade[];
  games: AdminGameRecord[];
  items: AdminShopItem[];
}

/**
 * Replaces by level, not by id, and sorts a fresh array so the given one stays unchanged. Levels 1
 * and 3 with a saved 2 give 1, 2, 3.
 */
const withUpgrade = (upgrades: readonly CastleUpgrade[], saved: CastleUpgrade) =>
  [...upgrades.filter(({ level }) => level !== saved.level), saved].sort(
    (one, other) => one.level - other.level,
  );

/** Every level with a picture gets a record; one that fails is tried again at the next visit. */
async function addMissingLevels(token: string, held: CastleUpgrade[]): Promise<CastleUpgrade[]> {
  let upgrades = held;
  // One request at a time, each result merged before the next level is looked at. A failure is
  // logged and the loop goes on, so one bad level does not hide the rest.
  for (const level of castleImageLevels) {
    if (upgrades.some((upgrade) => upgrade.level === level)) continue;
    const empty = { level, requiredScores: {}, requiredPlayerLevel: null, rewardItemIds: [] };
    try {
      upgrades = withUpgrade(upgrades, await postAdminCastleUpgrades(token, empty));
    } catch (error) {
      console.error(`Failed to ensure castle level ${level}:`, error);
    }
  }
  return upgrades;
}

export function useCastleLevels() {
  const { data, setData, error } = useStaffData({
    queryKey: ['admin-castle-levels'],
    load: async (token, signal): Promise<CastleContent> => {
      const [upgrades, games, items] = await Promise.all([
        getAdminCastleUpgrades(token),
        getAdminGames(token),
        getAdminGameItems(token),
      ]);
      // Stands before the writes: a load that was aborted during the fetches creates no records.
      signal.throwIfAborted();
      return { upgrades: await addMissingLevels(token, upgrades), games, items };
    },
    fallbackError: 'بارگذاری سطوح قلعه ناموفق بود',
  });
  // Does nothing while no content is held yet.
  const keepUpgrade = (saved: CastleUpgrade) =>
    setData((held) => held && { ...held, upgrades: withUpgrade(held.upgrades, saved) });
  return { content: data, error, keepUpgrade };
}
