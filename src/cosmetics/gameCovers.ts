import { mediaUrl } from '#runtime/media/mediaUrl.ts';
import { avatarFrameGameSlug } from '#runtime/rules/items.ts';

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

/** Short name of the game under an item. */
export function gameLabel(slug: string): string {
  return gameLabels[slug] ?? slug;
}

const toolsCover = mediaUrl('src/assets/covers/tools.png');
const defaultCover = mediaUrl('src/assets/covers/default.jpg');

/** By the slug with hyphens. */
const covers = new Map([
  ['tic-tac-toe', mediaUrl('src/assets/covers/tic-tac-toe.png')],
  ['chess', mediaUrl('src/assets/covers/chess.png')],
  ['hokm-pasoor', mediaUrl('src/assets/covers/hokm-pasoor.png')],
  ['quoridor', mediaUrl('src/assets/covers/quoridor.png')],
  ['mafia', mediaUrl('src/assets/covers/mafia.png')],
  ['football', mediaUrl('src/assets/covers/football.png')],
  ['billiards', mediaUrl('src/assets/covers/billiards.png')],
  ['ludo', mediaUrl('src/assets/covers/ludo.png')],
  ['hot-potato', mediaUrl('src/assets/covers/hot-potato.png')],
  ['disco-party', mediaUrl('src/assets/covers/disco-party.png')],
  ['color-floor', mediaUrl('src/assets/covers/color-floor.png')],
  ['volleyball', mediaUrl('src/assets/covers/volleyball.png')],
  ['table-arena', mediaUrl('src/assets/covers/table-arena.png')],
  ['model-viewer', toolsCover],
  ['effect-viewer', toolsCover],
  ['telephone-drawing', toolsCover],
  ['country-conquest', toolsCover],
]);

/** Words in a game's name that tell its cover when the record has no slug; the first row that fits counts. */
const nameRules: [slug: string, words: string[]][] = [
  ['tic-tac-toe', ['tic tac toe', 'دوز', 'xo']],
  ['chess', ['chess', 'شطرنج']],
  ['hokm-pasoor', ['hokm', 'pasoor', 'حکم']],
  ['quoridor', ['quoridor', 'کوریدور']],
  ['mafia', ['mafia', 'مافیا']],
  ['football', ['football', 'فوتبال']],
  ['billiards', ['billiards', 'بیلیارد']],
  ['ludo', ['ludo', 'لودو']],
  ['hot-potato', ['hot potato', 'پرتاب بمب', 'بپا دستت']],
  ['disco-party', ['disco party', 'دیسکو']],
  ['color-floor', ['color floor', 'کف رنگی']],
  ['volleyball', ['volleyball', 'والیبال']],
  ['table-arena', ['table arena', 'ساچمه', 'رولت']],
  ['model-viewer', ['model viewer', 'مدل', 'نقاشی تلفنی', 'تصرف کشور']],
];

export function gameCoverUrl(slug: string | null | undefined): string {
  return covers.get(slug?.toLowerCase().replaceAll('_', '-') ?? '') ?? defaultCover;
}

export function gameCoverForGame(game: { slug?: string | null; name?: string | null }): string {
  if (game.slug) return gameCoverUrl(game.slug);
  const name = (game.name ?? '').toLowerCase().replaceAll('\u200c', '');
  return gameCoverUrl(nameRules.find(([, words]) => words.some((word) => name.includes(word)))?.[0]);
}
