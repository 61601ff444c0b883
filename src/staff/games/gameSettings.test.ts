/*
 * Checks that a settings draft is cut down to the changed fields, and that the scoring rows carry
 * the expected Persian text. The scoring cases read the real catalogue and point rules, so a
 * change of those numbers shows up here too.
 */
import { expect, test } from 'vitest';
import type { AdminGameRecord } from '#rules/records/staffContent.ts';
import { describeGameScoring } from './gameScoring.ts';
import { gameSettingsDraft, gameSettingsPatch } from './gameSettingsDraft.ts';

/**
 * The base record; each case starts from its draft and alters a few fields.
 */
const game: AdminGameRecord = {
  id: '1',
  slug: 'chess',
  name: 'Chess',
  status: 'active',
  vip: false,
  superVip: false,
  minPlayers: 2,
  maxPlayers: 2,
};

// The last case differs from the stored name only by spaces, so trimming must leave an empty
// patch.
test.each([
  [{}, {}],
  [{ vip: true }, { vip: true }],
  [
    { name: ' شطرنج ', status: 'inactive' as const },
    { name: 'شطرنج', status: 'inactive' },
  ],
  [{ name: ' Chess ' }, {}],
])('the change %o sends %o', (change, patch) => {
  expect(gameSettingsPatch({ ...gameSettingsDraft(game), ...change }, game)).toEqual(patch);
});

// An expected undefined means that the row must be missing, as with six players for ludo.
test.each([
  ['chess', 'خروج وسط بازی', '\u200e−100 امتیاز این بازی و \u200e−10 XP؛ مچ برای همه تمام می‌شود'],
  ['hokm_pasoor', 'خروج وسط بازی', 'بدون جریمه امتیاز/XP؛ مچ برای بقیه ادامه دارد'],
  ['tic_tac_toe', 'برد نهایی', 'امتیاز محاسبه‌شده × 2 ≈ 10 امتیاز پایه در صورت برد'],
  ['tic_tac_toe', 'مساوی / باخت', '5 امتیاز پایه (بدون ضریب برد) + پاداش‌های جزئی بالا'],
  ['tic_tac_toe', 'برد هر راند', undefined],
  ['ludo', '2 نفره', 'برنده 20 · نفر آخر 10'],
  ['ludo', '4 نفره', 'برنده 30 · نفر دوم 15 · نفر سوم 15 · نفر آخر 10'],
  ['ludo', '6 نفره', undefined],
  ['hot_potato', '6 نفره', 'برنده 40 · نفر دوم 20 · نفر سوم 20 · نفر چهارم 15 · نفر پنجم 15 · نفر آخر 10'],
  ['unknown', 'معماری امتیاز', 'برای این بازی مانیفست امتیاز تعریف نشده است.'],
])('%s, %s', (slug, label, value) => {
  expect(describeGameScoring(slug).find((row) => row.label === label)?.value).toBe(value);
});
