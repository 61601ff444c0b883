import { defaultBotScoreMultiplier, isValidScoreMultiplier } from '#rules/administrativeDefaults.ts';
import type { AdminUserRecord, BotPatch, BotRecord } from '#rules/records/staffPeople.ts';
import type { BotDifficulty } from '#rules/records/user.ts';

const textFields = ['birthDateShamsi', 'bio', 'botRealName'] as const;
const numberFields = ['xp', 'castleLevel', 'xpMinerLevel', 'gemMinerLevel'] as const;

/** The form's fields as typed. */
export interface BotEditDraft extends Record<(typeof numberFields)[number], string> {
  fullName: string;
  birthDateShamsi: string;
  gender: 'male' | 'female' | '';
  botDifficulty: BotDifficulty;
  superVip: boolean;
  scoreMultiplier: string;
  province: string;
  city: string;
  bio: string;
  botRealName: string;
}

export const botEditDraftOf = (bot: BotRecord): BotEditDraft => ({
  fullName: bot.fullName ?? '',
  birthDateShamsi: bot.birthDateShamsi ?? '',
  gender: bot.gender ?? '',
  botDifficulty: bot.botDifficulty,
  superVip: bot.superVip,
  xp: String(bot.xp),
  scoreMultiplier: String(bot.botScoreMultiplier ?? defaultBotScoreMultiplier),
  castleLevel: String(bot.castleLevel),
  xpMinerLevel: String(bot.xpMinerLevel),
  gemMinerLevel: String(bot.gemMinerLevel),
  province: bot.province ?? '',
  city: bot.city ?? '',
  bio: bot.bio ?? '',
  botRealName: bot.botRealName ?? '',
});

const isWholeFrom = (least: number, text: string) => Number.isInteger(Number(text)) && Number(text) >= least;

const rules: [isBroken: (draft: BotEditDraft) => boolean, refusal: string][] = [
  [({ fullName }) => !fullName.trim(), 'نام ربات معتبر نیست'],
  [({ castleLevel }) => !isWholeFrom(1, castleLevel), 'سطح قلعه باید عدد صحیح بزرگ‌تر از صفر باشد'],
  [({ xp }) => !isWholeFrom(0, xp), 'امتیاز جدول باید عدد صحیح صفر یا بیشتر باشد'],
  [
    ({ scoreMultiplier }) => !scoreMultiplier.trim() || !isValidScoreMultiplier(Number(scoreMultiplier)),
    'ضریب امتیاز باید بین ۰ تا ۱۰۰ و حداکثر با دو رقم اعشار باشد',
  ],
  [({ xpMinerLevel }) => !isWholeFrom(0, xpMinerLevel), 'سطح ماینر XP نامعتبر است'],
  [({ gemMinerLevel }) => !isWholeFrom(0, gemMinerLevel), 'سطح ماینر Gem نامعتبر است'],
];

/** What is wrong with the first invalid field; null when all are valid. */
export const findInvalidField = (draft: BotEditDraft): string | null =>
  rules.find(([isBroken]) => isBroken(draft))?.[1] ?? null;

const textOrNull = (text: string) => text.trim() || null;

/** `present` is the draft without any changes. */
export function botEditPatch(draft: BotEditDraft, present: BotEditDraft): BotPatch {
  // Games and other staff may have changed the bot since: only what was changed here is written.
  const isChanged = (field: keyof BotEditDraft) => draft[field] !== present[field];
  const patch: BotPatch = {};
  if (isChanged('fullName')) patch.fullName = draft.fullName.trim();
  if (isChanged('gender')) patch.gender = draft.gender || null;
  if (isChanged('botDifficulty')) patch.botDifficulty = draft.botDifficulty;
  for (const field of textFields) if (isChanged(field)) patch[field] = textOrNull(draft[field]);
  if (isChanged('province') || isChanged('city')) {
    patch.province = textOrNull(draft.province);
    patch.city = textOrNull(draft.city);
  }
  const multiplier = Number(draft.scoreMultiplier);
  if (multiplier !== Number(present.scoreMultiplier)) patch.botScoreMultiplier = multiplier;
  for (const field of numberFields) {
    if (Number(draft[field]) !== Number(present[field])) patch[field] = Number(draft[field]);
  }
  return patch;
}

/** The list's row after a save. Answers have no room when the bot is free, and may have older counts of requests. */
export const withBotAnswer = (row: BotRecord, answer: BotRecord | AdminUserRecord): BotRecord => {
  const changed = { ...row, ...answer };
  return {
    ...changed,
    roomGameName: changed.roomGameName ?? row.roomGameName,
    roomStatus: changed.roomStatus ?? row.roomStatus,
    pendingReceivedFriendRequestCount: row.pendingReceivedFriendRequestCount ?? 0,
    sentFriendRequestCount: row.sentFriendRequestCount ?? 0,
  };
};
