import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import {
  getAdminCastleUpgrades,
  getAdminGameItems,
  getAdminGames,
  postAdminCastleUpgrades,
} from '#core/rest/staff/adminContent.ts';
import { castleImageLevels } from '#cosmetics/castleImages.ts';
import type { AdminGameRecord, AdminShopItem, CastleUpgrade } from '#rules/records/staffContent.ts';

export interface CastleContent {
  /** Sorted by level. */
  upgrades: CastleUpgrade[];
  games: AdminGameRecord[];
  items: AdminShopItem[];
}

const withUpgrade = (upgrades: readonly CastleUpgrade[], saved: CastleUpgrade) =>
  [...upgrades.filter(({ level }) => level !== saved.level), saved].sort(
    (one, other) => one.level - other.level,
  );

/** Every level with a picture gets a record; one that fails is tried again at the next visit. */
async function addMissingLevels(token: string, held: CastleUpgrade[]): Promise<CastleUpgrade[]> {
  let upgrades = held;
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

export function useCastleLevels(token: string) {
  const [content, setContent] = useState<CastleContent | null>(null);
  const [error, setError] = useState<string | null>(null);

  useEffect(() => {
    let isOpen = true;
    const load = async () => {
      const [upgrades, games, items] = await Promise.all([
        getAdminCastleUpgrades(token),
        getAdminGames(token),
        getAdminGameItems(token),
      ]);
      if (!isOpen) return;
      const complete = await addMissingLevels(token, upgrades);
      if (isOpen) setContent({ upgrades: complete, games, items });
    };
    setContent(null);
    setError(null);
    load().catch((failure) => isOpen && setError(messageOf(failure, 'بارگذاری سطوح قلعه ناموفق بود')));
    return () => {
      isOpen = false;
    };
  }, [token]);

  const keepUpgrade = (saved: CastleUpgrade) =>
    setContent((held) => held && { ...held, upgrades: withUpgrade(held.upgrades, saved) });
  return { content, error, keepUpgrade };
}
