/*
 * Pins down the atlas coordinates and the asset keys, which follow the skin last set.
 */
import { expect, test } from 'vitest';
import { cardArea, cardBackAssetKey, cardFaceAssetKey, setCardSkin, suitIconArea } from './cardAtlas.ts';

// The expected place fits nine cards to a row: 35 = 3 x 9 + 8, so row 3 and column 8.
test('cards and suit icons lie where the atlas has them', () => {
  // The ten of hearts is card 2 x 13 + 9.
  expect(cardArea(35)).toEqual({ x: 8 * 164 + 12, y: 3 * 224 + 12, width: 140, height: 200 });
  expect([0, 1, 2, 3].map((suit) => [suitIconArea(suit).x, suitIconArea(suit).y])).toEqual([
    [1330, 1138],
    [1396, 1138],
    [1330, 1234],
    [1396, 1234],
  ]);
});

test('keys name the current skin, and an unknown skin is the default one', () => {
  setCardSkin('hokm_pasoor_cards_royal');
  expect(cardFaceAssetKey({ rank: 'A', suit: 'spades' })).toBe(
    'hokm-pasoor-card:hokm_pasoor_cards_royal:A_spades',
  );
  // Replaces the skin set above, so the key shows a fallback to default and not the earlier skin.
  setCardSkin('chess_skin_marble');
  expect(cardBackAssetKey()).toBe('hokm-pasoor-card:default:card_back');
});
