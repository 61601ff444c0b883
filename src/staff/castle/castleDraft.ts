/*
 * Holds the editing rules for a castle level, apart from any component. A server record becomes a
 * draft whose rows have their own keys, conditions and rewards are added to it one at a time, and
 * the result is turned into a request body. The add functions never change the draft they get:
 * they return a new one, or a Persian text saying why not. Callers tell the two apart with typeof.
 */
import type { AdminShopItem, CastleUpgrade, CastleUpgradeBody } from '#rules/records/staffContent.ts';
import { readWholeNumber } from '../lists/wholeNumber.ts';

/**
 * The kind decides whether a gameId exists, so it has to be checked before gameId is read.
 */
export type CastleCondition = { key: string; requiredLevel: number } & (
  | { kind: 'player' }
  | { kind: 'game'; gameId: string }
);

/** A castle level as the edit dialog holds it. */
export interface CastleLevelDraft {
  /** Null while the server has no record of the level. */
  upgradeId: string | null;
  level: number;
  items: CastleCondition[];
  /**
   * The key identifies the row in the form and is not sent; itemId is what reaches the server.
   */
  rewards: { key: string; itemId: string }[];
}

/** What the form for a new condition holds. */
export interface NewCondition {
  kind: CastleCondition['kind'];
  gameId: string;
  /** As typed. */
  level: string;
}

/**
 * Time plus up to six random base-36 characters, so rows made within the same millisecond still
 * get different keys in practice.
 */
export const makeRowKey = () => `${Date.now()}-${Math.random().toString(36).slice(2, 8)}`;

export const emptyCastleDraft = (level: number): CastleLevelDraft => ({
  upgradeId: null,
  level,
  items: [],
  rewards: [],
});

/**
 * The player condition comes first, then the games in the record's order. Keys are made anew on
 * each call, so two drafts of one record do not share them.
 */
export function castleDraftFromUpgrade(upgrade: CastleUpgrade): CastleLevelDraft {
  const { gameRequirements, id, level, requiredPlayerLevel, rewardItems = [] } = upgrade;
  // A null level means no condition and gives no row, which castleDraftToBody turns back into
  // null.
  const player: CastleCondition[] =
    requiredPlayerLevel === null
      ? []
      : [{ key: makeRowKey(), kind: 'player', requiredLevel: requiredPlayerLevel }];
  return {
    upgradeId: id,
    level,
    items: [
      ...player,
      ...gameRequirements.map(({ gameId, requiredLevel }) => ({
        key: makeRowKey(),
        kind: 'game' as const,
        gameId,
        requiredLevel,
      })),
    ],
    rewards: rewardItems.map((item) => ({ key: makeRowKey(), itemId: item.id })),
  };
}

export function castleDraftToBody({ items, rewards }: CastleLevelDraft): CastleUpgradeBody {
  // Becomes an object keyed by game, such as { chess: 3, ludo: 2 }. Were a game listed twice the
  // later level would win, which is why addCastleCondition refuses duplicates.
  const games = items.flatMap((item) => (item.kind === 'game' ? [[item.gameId, item.requiredLevel]] : []));
  return {
    requiredScores: Object.fromEntries(games),
    requiredPlayerLevel: items.find(({ kind }) => kind === 'player')?.requiredLevel ?? null,
    rewardItemIds: rewards.map(({ itemId }) => itemId),
  };
}

/** The draft with the condition, or the reason why it cannot have it. */
export function addCastleCondition(
  draft: CastleLevelDraft,
  { gameId, kind, level }: NewCondition,
): CastleLevelDraft | string {
  // Checked before the kind and the game, so a bad level is reported first even when no game is
  // chosen.
  const requiredLevel = readWholeNumber(level);
  if (requiredLevel === null) return 'سطح باید عدد صحیح بزرگ‌تر از صفر باشد';
  const added = { key: makeRowKey(), requiredLevel };
  if (kind === 'player') {
    // The body has room for a single player level, so a second one could not be sent.
    if (draft.items.some((item) => item.kind === 'player')) return 'شرط سطح بازیکن از قبل اضافه شده است';
    return { ...draft, items: [...draft.items, { ...added, kind }] };
  }
  if (!gameId) return 'بازی را انتخاب کنید';
  if (draft.items.some((item) => item.kind === 'game' && item.gameId === gameId)) {
    return 'این بازی از قبل در لیست هست';
  }
  return { ...draft, items: [...draft.items, { ...added, kind, gameId }] };
}

/** The draft with the reward, or the reason why it cannot have it. */
export function addCastleReward(
  draft: CastleLevelDraft,
  itemId: string,
  items: readonly AdminShopItem[],
): CastleLevelDraft | string {
  // The order of the checks decides which text is shown: nothing chosen, already a reward, unknown
  // item, then still active.
  if (!itemId) return 'آیتم را انتخاب کنید';
  if (draft.rewards.some((reward) => reward.itemId === itemId)) return 'این آیتم از قبل در جوایز هست';
  const item = items.find(({ id }) => id === itemId);
  if (!item) return 'آیتم نامعتبر است';
  if (item.isActive) return 'فقط آیتم‌های غیرفعال شاپ را می‌توان به عنوان جایزه قلعه انتخاب کرد';
  return { ...draft, rewards: [...draft.rewards, { key: makeRowKey(), itemId }] };
}

/** Items that are not on sale and not among the draft's rewards yet. */
export const listFreeRewards = (draft: CastleLevelDraft, items: readonly AdminShopItem[]) =>
  items.filter(({ id, isActive }) => !isActive && !draft.rewards.some(({ itemId }) => itemId === id));

/** "سطح بازیکن 5 · Chess 3 · 2 جایزه"; more than `limit` parts are counted. */
export function summarizeCastleLevel(upgrade: CastleUpgrade | null, limit = 3): string {
  // A level without a record gets a different text from a recorded level without conditions.
  if (!upgrade) return 'بدون شرط (هنوز در سرور ثبت نشده)';
  const { gameRequirements, requiredPlayerLevel, rewardItems = [] } = upgrade;
  const parts = [
    ...(requiredPlayerLevel === null ? [] : [`سطح بازیکن ${requiredPlayerLevel}`]),
    ...gameRequirements.map(({ gameName, requiredLevel }) => `${gameName} ${requiredLevel}`),
    ...(rewardItems.length > 0 ? [`${rewardItems.length} جایزه`] : []),
  ];
  if (parts.length === 0) return 'بدون شرط';
  // With the default limit, five parts show the first three and then +2; exactly three are shown
  // without a count.
  const shown = parts.slice(0, limit).join(' · ');
  return parts.length > limit ? `${shown} · +${parts.length - limit}` : shown;
}
