/*
 * Pins down the editing rules for bots: which changes are sent, which fields are refused and what
 * a saved row keeps. Each case alters a draft made from one sample bot.
 */
import { expect, test } from 'vitest';
import { makeBot } from '../testBot.ts';
import {
  type BotEditDraft,
  botEditDraftOf,
  botEditPatch,
  findInvalidField,
  withBotAnswer,
} from './botEditDraft.ts';

const opened = botEditDraftOf(makeBot({ fullName: 'نیلوفر', xp: 120, bio: 'سلام' }));

// Values are compared after reading, so "0120" equals the opened 120 and is not sent, while a
// blank bio goes out as null and a cleared score as 0.
test.each<[Partial<BotEditDraft>, object]>([
  // Whatever the bot won and other staff changed meanwhile stays.
  [{}, {}],
  [{ xp: '0120', scoreMultiplier: '1.00', bio: ' ' }, { bio: null }],
  [
    { xp: '', scoreMultiplier: '0', castleLevel: '2', gemMinerLevel: '4' },
    { xp: 0, botScoreMultiplier: 0, castleLevel: 2, gemMinerLevel: 4 },
  ],
  [
    { fullName: ' نیلو ', botDifficulty: 'hard', gender: 'female' },
    { fullName: 'نیلو', botDifficulty: 'hard', gender: 'female' },
  ],
])('the change %j sends %j', (change, sent) => {
  expect(botEditPatch({ ...opened, ...change }, opened)).toEqual(sent);
});

// Where two fields are wrong, the expected message shows which is checked first: name before
// castle level, and table score before multiplier.
test.each<[Partial<BotEditDraft>, RegExp | null]>([
  [{}, null],
  [{ xp: '', xpMinerLevel: '', gemMinerLevel: '', scoreMultiplier: '0.29' }, null],
  [{ scoreMultiplier: '100' }, null],
  [{ fullName: ' ', castleLevel: '' }, /^نام/],
  [{ castleLevel: '' }, /قلعه/],
  [{ xp: '1.5', scoreMultiplier: '' }, /جدول/],
  [{ scoreMultiplier: '' }, /ضریب/],
  [{ scoreMultiplier: '1.005' }, /ضریب/],
  [{ scoreMultiplier: '100.01' }, /ضریب/],
  [{ xpMinerLevel: '-1' }, /ماینر XP/],
  [{ gemMinerLevel: '0.5' }, /ماینر Gem/],
])('the fields %j are refused with %s', (change, refusal) => {
  const message = findInvalidField({ ...opened, ...change });
  if (refusal) expect(message).toMatch(refusal);
  else expect(message).toBeNull();
});

test("a saved row keeps its room and its friends' requests", () => {
  // The differing counts, 2 in the row and 7 in the answer, prove that the row's own value is
  // kept.
  const row = makeBot({ roomGameName: 'شطرنج', roomStatus: 'in_game', sentFriendRequestCount: 2 });
  const answer = makeBot({ fullName: 'نیلو', sentFriendRequestCount: 7 });
  expect(withBotAnswer(row, answer)).toEqual({
    ...row,
    fullName: 'نیلو',
    pendingReceivedFriendRequestCount: 0,
  });
});
