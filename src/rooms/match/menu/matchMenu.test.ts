/*
 * Checks the labels of the game menu and the texts of the leave dialog against the real game
 * catalogue, so a change to a game's tutorial, menu moves or leave rule can fail these rows.
 */
import { expect, it } from 'vitest';
import { continuesAfterLeave, gameMenuItems, getLeaveDialogTexts } from './matchMenu.ts';

/**
 * One empty function serves for every action, since only labels are compared and nothing is
 * clicked.
 */
const nothing = () => {};
const actions = {
  openTutorial: nothing,
  sendMove: nothing,
  openSettings: nothing,
  toggleCancelVote: nothing,
  openLeaveDialog: nothing,
};

it.each([
  ['chess', false, false, ['آموزش بازی', 'تنظیمات', 'لغو بازی', 'کنسل بازی']],
  ['chess', false, true, ['آموزش بازی', 'تنظیمات', 'برداشتن لغو', 'کنسل بازی']],
  ['football', false, false, ['تنظیمات', 'لغو بازی', 'کنسل بازی']],
  ['ludo', false, false, ['آموزش بازی', 'تنظیمات', 'خروج از بازی']],
  ['hot_potato', false, false, ['پرتاب خودکار بمب', 'تنظیمات', 'خروج از بازی']],
  ['effect_viewer', true, false, ['تنظیمات', 'خروج از ابزار']],
])('offers in %s (tool %s, voted %s): %j', (playedSlug, isTool, hasVotedCancel, labels) => {
  // No row covers an admin, whose menu has the same labels and differs only in the dialog mode.
  const facts = {
    playedSlug,
    isTool,
    hasVotedCancel,
    isAdmin: false,
    continuesAfterLeave: continuesAfterLeave(playedSlug),
  };
  // Compares the order of the entries too, not just their presence.
  expect(gameMenuItems(facts, actions).map(({ label }) => label)).toEqual(labels);
});

// `as const` keeps the modes as literal types, which `getLeaveDialogTexts` requires.
it.each([
  ['leave', 'chess', 'خروج از بازی', /10 XP و 100 امتیاز این بازی کم می‌شود\.$/],
  ['leave', undefined, 'خروج از بازی', /10 XP و 100 امتیاز/],
  ['leave', 'ludo', 'خروج از بازی', /بقیه ادامه پیدا می‌کند و امتیازی از شما کم نمی‌شود/],
  ['leave', 'model_viewer', 'خروج از ابزار', /ابزار بسته می‌شود/],
  ['force_cancel', 'chess', 'کنسل بازی', /برای همه کنسل می‌شود/],
] as const)('warns before a %s of %s', (mode, gameSlug, title, message) => {
  const texts = getLeaveDialogTexts(mode, gameSlug);
  expect(texts.title).toBe(title);
  expect(texts.message).toMatch(message);
});
