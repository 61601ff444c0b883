import { isMediaSource, mediaUrl } from '#media/mediaUrl.ts';

const defaultCover = mediaUrl('src/assets/covers/default.jpg');
const defaultBlurredCover = mediaUrl('src/assets/covers/blurred/default.webp');

/** Games that use another game's cover, by slug with hyphens. */
const borrowedCovers: Record<string, string> = {
  'model-viewer': 'tools',
  'effect-viewer': 'tools',
  'telephone-drawing': 'tools',
  'country-conquest': 'tools',
};

/** Finds the cover by words in the game's name when the record has no slug; the first matching row wins. */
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

function coverNameOf(slug: string | null | undefined): string {
  const name = slug?.toLowerCase().replaceAll('_', '-') ?? '';
  return borrowedCovers[name] ?? name;
}

export function gameCoverUrl(slug: string | null | undefined): string {
  const source = `src/assets/covers/${coverNameOf(slug)}.png`;
  return isMediaSource(source) ? mediaUrl(source) : defaultCover;
}

/** The cover as a dark, soft background; small, to be stretched. */
export function blurredCoverUrl(slug: string | null | undefined): string {
  const source = `src/assets/covers/blurred/${coverNameOf(slug)}.webp`;
  return isMediaSource(source) ? mediaUrl(source) : defaultBlurredCover;
}

export function gameCoverForGame(game: { slug?: string | null; name?: string | null }): string {
  if (game.slug) return gameCoverUrl(game.slug);
  const name = (game.name ?? '').toLowerCase().replaceAll('\u200c', '');
  return gameCoverUrl(nameRules.find(([, words]) => words.some((word) => name.includes(word)))?.[0]);
}
