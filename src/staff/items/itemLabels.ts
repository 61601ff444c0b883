/*
 * Builds the Persian lines that describe a shop item by game, slot and, for rewards, name. A slug
 * or slot without a label appears as it stands: "ludo" with "dice" gives "ludo · dice".
 */
import { avatarFrameGameSlug, chessDefaultItem } from '#rules/items.ts';

const gameLabels: Partial<Record<string, string>> = {
  football: 'فوتبال',
  hokm_pasoor: 'حکم پاسور',
  chess: 'شطرنج',
  table_arena: 'آرنا',
  [avatarFrameGameSlug]: 'نمایه',
};
const slotLabels: Partial<Record<string, string>> = {
  disc: 'مهره',
  pitch: 'زمین',
  cards: 'دسته کارت',
  skin: 'کاراکتر',
  avatar_frame: 'فریم آواتار',
};

/** "فوتبال · مهره" */
export function describeShopItemLine({ gameSlug, slot }: { gameSlug: string; slot: string }): string {
  // Chess takes one label whatever the slot, so "board" and "skin" read alike.
  const slotLabel = gameSlug === chessDefaultItem.gameSlug ? 'اسکین' : (slotLabels[slot] ?? slot);
  return `${gameLabels[gameSlug] ?? gameSlug} · ${slotLabel}`;
}

/** "فوتبال · مهره · مهره ستاره آبی" */
export const describeRewardItem = (item: { gameSlug: string; slot: string; name: string }) =>
  `${describeShopItemLine(item)} · ${item.name}`;
