/*
 * Creates, edits and deletes bots, which are ordinary user accounts with a set of traits. Changes
 * answer with the same record that the staff's list shows, and a bot is passed on as a Bot once
 * botOrRefuse or isBot has proved its traits.
 */
import { z } from 'zod';
import { isValidScoreMultiplier } from '#rules/administrativeDefaults.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import type { ServerContext } from '../context.ts';
import { createUser, userOrRefuse } from '../players/account.ts';
import { nameMaxLength, readName } from '../players/name.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { type Bot, botRecord, isBot } from './botRecords.ts';
import { deleteAccount } from './deleteUser.ts';
import { applyProfileFields, profileFields, saveAccount } from './editAccount.ts';

/**
 * An omitted field keeps its value. A real name may also be null or blank, and editBot stores null
 * for both.
 */
export const botPatch = profileFields.extend({
  botDifficulty: z.enum(['easy', 'medium', 'hard']).optional(),
  botScoreMultiplier: z
    .number()
    .refine(isValidScoreMultiplier, 'ضریب امتیاز باید بین ۰ تا ۱۰۰ و حداکثر با دو رقم اعشار باشد')
    .optional(),
  botRealName: z.string().trim().max(nameMaxLength).nullish(),
});

/**
 * A player's id is refused like an unknown user, so bot edits cannot reach a player's account.
 */
export function botOrRefuse(store: Store, id: UserId): Bot {
  const user = userOrRefuse(store, id);
  if (!isBot(user)) throw new Refusal('User not found', 404);
  return user;
}

/** The staff's list recognises this name, with ASCII digits, as one that nobody has chosen. */
const defaultName = (random: () => number) => `ربات ${1000 + Math.floor(random() * 9000)}`;

/**
 * The default name ends in a number from 1000 to 9999: random() of 0 gives 1000, and 0.5 gives
 * 5500.
 */
export function createBot(context: ServerContext): BotRecord {
  const { now, random, store } = context;
  const { id } = createUser(store, now(), {
    fullName: defaultName(random),
    role: 'bot',
    hasCompletedAppTutorial: true,
    bot: { difficulty: 'medium', excludedGames: [], scoreMultiplier: 1, realName: null },
  });
  return botRecord(context, botOrRefuse(store, id));
}

export function editBot(
  context: ServerContext,
  actor: Readonly<User>,
  user: Bot,
  patch: z.infer<typeof botPatch>,
) {
  const { botDifficulty, botRealName, botScoreMultiplier, fullName } = patch;
  const { bot } = user;
  // The order matters: the checked name must follow the profile fields to replace theirs, and the
  // old traits come first so that excludedGames survives a patch that cannot name it.
  const changed: Bot = {
    ...applyProfileFields(context, actor, user, patch),
    ...(fullName !== undefined && { fullName: readName(context, fullName ?? '') }),
    bot: {
      ...bot,
      difficulty: botDifficulty ?? bot.difficulty,
      scoreMultiplier: botScoreMultiplier ?? bot.scoreMultiplier,
      realName: botRealName === undefined ? bot.realName : botRealName || null,
    },
  };
  saveAccount(context, changed);
  return botRecord(context, changed);
}

/**
 * A bot that sits in a room without a running match can be deleted; 'in_game' alone refuses.
 */
export async function deleteBot(context: ServerContext, bot: Bot) {
  if (context.memberships.get(bot.id)?.roomStatus === 'in_game') {
    throw new Refusal('این ربات در حال بازی است.', 409);
  }
  await deleteAccount(context, bot);
}
