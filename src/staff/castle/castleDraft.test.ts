/*
 * Checks the castle draft functions as plain data, without rendering anything. One upgrade record
 * is turned into a draft, and the tests share that draft because the functions under test return
 * new objects instead of changing it. Refusals are compared by their exact text, so rewording a
 * message means changing it here too.
 */
import { expect, test } from 'vitest';
import type { AdminShopItem, CastleUpgrade } from '#rules/records/staffContent.ts';
import {
  addCastleCondition,
  addCastleReward,
  castleDraftFromUpgrade,
  castleDraftToBody,
  summarizeCastleLevel,
} from './castleDraft.ts';

const item = (id: string, isActive: boolean): AdminShopItem => ({
  id,
  isActive,
  name: id,
  priceGems: 5,
  gameSlug: 'football',
  slot: 'disc',
  assetKey: '',
});
/**
 * The item 'held' is active and also already a reward. Its expected refusal is the one about
 * duplicates, which pins that check before the one for active items.
 */
const items = [item('sold', true), item('held', true), item('free', false)];
const upgrade: CastleUpgrade = {
  id: 'record',
  level: 2,
  requiredPlayerLevel: 5,
  gameRequirements: [
    { gameId: 'chess', gameName: 'Chess', requiredLevel: 3 },
    { gameId: 'ludo', gameName: 'Ludo', requiredLevel: 2 },
  ],
  rewardItems: [item('held', true)],
};
const draft = castleDraftFromUpgrade(upgrade);
/**
 * Same level and record id, with both lists emptied.
 */
const bare = { ...draft, items: [], rewards: [] };

test('an unchanged level is sent as it was, an emptied one as empty', () => {
  expect(castleDraftToBody(draft)).toEqual({
    requiredScores: { chess: 3, ludo: 2 },
    requiredPlayerLevel: 5,
    rewardItemIds: ['held'],
  });
  expect(castleDraftToBody(bare)).toEqual({
    requiredScores: {},
    requiredPlayerLevel: null,
    rewardItemIds: [],
  });
});

const levelRefusal = 'سطح باید عدد صحیح بزرگ‌تر از صفر باشد';
// The draft already holds a player condition and chess. The football rows fail on the level
// although the game is new, while rows with level 4 get past that check and reach the ones for the
// kind.
test.each([
  ['game', 'football', '0', levelRefusal],
  ['game', 'football', '1.5', levelRefusal],
  ['player', '', '', levelRefusal],
  ['player', '', '4', 'شرط سطح بازیکن از قبل اضافه شده است'],
  ['game', '', '4', 'بازی را انتخاب کنید'],
  ['game', 'chess', '4', 'این بازی از قبل در لیست هست'],
] as const)('a condition for %s "%s" at level "%s" is refused', (kind, gameId, level, refusal) => {
  expect(addCastleCondition(draft, { kind, gameId, level })).toBe(refusal);
});

test.each([
  ['', 'آیتم را انتخاب کنید'],
  ['held', 'این آیتم از قبل در جوایز هست'],
  ['gone', 'آیتم نامعتبر است'],
  ['sold', 'فقط آیتم‌های غیرفعال شاپ را می‌توان به عنوان جایزه قلعه انتخاب کرد'],
])('the reward "%s" is refused', (itemId, refusal) => {
  expect(addCastleReward(draft, itemId, items)).toBe(refusal);
});

test('conditions and rewards are added at the end', () => {
  // Each step returns a draft or a refusal text. After a refusal the later steps are skipped and
  // the final comparison gets false, so the test fails.
  let next = addCastleCondition(bare, { kind: 'game', gameId: 'chess', level: '4' });
  if (typeof next === 'object') next = addCastleCondition(next, { kind: 'player', gameId: '', level: '2' });
  if (typeof next === 'object') next = addCastleReward(next, 'free', items);
  expect(typeof next === 'object' && castleDraftToBody(next)).toEqual({
    requiredScores: { chess: 4 },
    requiredPlayerLevel: 2,
    rewardItemIds: ['free'],
  });
});

test('a long summary counts what it leaves out', () => {
  // Four parts exist: the player level, two games and the reward count. Three are shown, so the
  // rewards become the +1.
  expect(summarizeCastleLevel(upgrade)).toBe('سطح بازیکن 5 · Chess 3 · Ludo 2 · +1');
  expect(summarizeCastleLevel({ ...upgrade, gameRequirements: [] })).toBe('سطح بازیکن 5 · 1 جایزه');
  expect(summarizeCastleLevel(null)).toBe('بدون شرط (هنوز در سرور ثبت نشده)');
});
