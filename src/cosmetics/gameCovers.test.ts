/*
 * Checks that a cover is found by slug in any spelling, then by words in the name, and that the
 * default cover stands in otherwise. Covers are compared with each other, so no file path is fixed
 * here.
 */
import { expect, test } from 'vitest';
import { gameCatalogue } from '#rules/catalogue.ts';
import { blurredCoverUrl, gameCoverForGame, gameCoverUrl } from './gameCovers.ts';

test('a slug finds its cover however it is written', () => {
  expect(gameCoverUrl('HOT_POTATO')).toBe(gameCoverUrl('hot-potato'));
  expect(gameCoverUrl('hot-potato')).not.toBe(gameCoverUrl('unknown'));
  expect(gameCoverUrl(undefined)).toBe(gameCoverUrl('unknown'));
});

// The drawing game passes because its name rule and its slug both lead to the shared tools cover.
test.each([
  ['بازی XO آنلاین', 'tic-tac-toe'],
  ['مسابقه شطرنج سریع', 'chess'],
  ['کوریدور', 'quoridor'],
  ['نقاشی تلفنی', 'telephone-drawing'],
  ['', ''],
])('a game without a slug named "%s" has the cover of "%s"', (name, slug) => {
  expect(gameCoverForGame({ name })).toBe(gameCoverUrl(slug));
});

test('a slug goes before the name', () => {
  expect(gameCoverForGame({ slug: 'ludo', name: 'شطرنج' })).toBe(gameCoverUrl('ludo'));
});

// Both sides are booleans: a game has both pictures of its own or falls back to the default for
// both.
test.each(Object.keys(gameCatalogue))('%s has its cover blurred too', (slug) => {
  expect(blurredCoverUrl(slug) === blurredCoverUrl('unknown')).toBe(
    gameCoverUrl(slug) === gameCoverUrl('unknown'),
  );
});
