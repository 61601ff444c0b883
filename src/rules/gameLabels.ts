import { avatarFrameGameSlug } from './items.ts';

const gameLabels: Record<string, string> = {
  [avatarFrameGameSlug]: 'فریم آواتار',
  football: 'فوتبال',
  hokm_pasoor: 'حکم پاسور',
  chess: 'شطرنج',
  tic_tac_toe: 'دوز',
  quoridor: 'کریدور',
  table_arena: 'آرنا',
  hot_potato: 'پرتاب بمب',
  ludo: 'منچ',
  disco_party: 'Disco Party',
};

/** Short name of the item's game. */
export function gameLabel(slug: string): string {
  return gameLabels[slug] ?? slug;
}

/** The game's name for Persian sentences: staff may have given it a Persian one. */
export function persianGameName({ name, slug }: { name: string; slug: string }): string {
  return /\p{Script=Arabic}/u.test(name) ? name : (gameLabels[slug] ?? name);
}
