/*
 * Covers labels by slug, one from the table and one falling back to the slug, and the choice
 * between a stored name and the label.
 */
import { expect, test } from 'vitest';
import { gameLabel, persianGameName } from './gameLabels.ts';

test('an unknown game is labelled by its slug', () => {
  expect(gameLabel('disco_party')).toBe('Disco Party');
  expect(gameLabel('volleyball')).toBe('volleyball');
});

test.each([
  ['ludo', 'Ludo', 'منچ'],
  ['ludo', 'منچ دوستانه', 'منچ دوستانه'],
  ['new_game', 'New Game', 'New Game'],
])('%s with the stored name "%s" is "%s" in a Persian sentence', (slug, name, shown) => {
  expect(persianGameName({ slug, name })).toBe(shown);
});
