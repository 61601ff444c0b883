/*
 * Builds the staff's record of a bot from its account, its current room and its waiting friend
 * requests, and writes such records as rows of a polled list. Nothing here changes the store.
 */
import type { BotRecord } from '#rules/records/staffPeople.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import { ageOn } from '../players/persianDate.ts';
import type { BotTraits, User } from '../store/accounts.ts';
import { requestList } from '../store/social.ts';
import { type Rows, writeRow } from './polledList.ts';
import { showBirthDate } from './userRecords.ts';

export type Bot = Readonly<User> & { bot: BotTraits };

/**
 * The traits decide, not the role. A true answer lets callers read user.bot without a null check.
 */
export const isBot = (user: Readonly<User>): user is Bot => user.bot !== null;

export function botRecord({ now, store, memberships }: ServerContext, user: Bot): BotRecord {
  const room = memberships.get(user.id);
  const waiting = (side: 'sent' | 'received') =>
    store.friendRequests.count('list', requestList(user.id, side, 'waiting'));
  // The fields of personRecord come last, so they win over fields of the same name above.
  return {
    gender: user.gender,
    age: ageOn(user.birthDateShamsi, now()),
    bio: user.bio,
    province: user.province,
    city: user.city,
    birthDateShamsi: showBirthDate(user.birthDateShamsi),
    xp: user.xp,
    botScoreMultiplier: user.bot.scoreMultiplier,
    botDifficulty: user.bot.difficulty,
    botRealName: user.bot.realName,
    castleLevel: user.castleLevel,
    xpMinerLevel: user.xpMinerLevel,
    gemMinerLevel: user.gemMinerLevel,
    superVip: user.superVip,
    roomGameName: room ? (store.games.get(room.gameId)?.name ?? null) : null,
    roomStatus: room?.roomStatus ?? null,
    pendingReceivedFriendRequestCount: waiting('received'),
    sentFriendRequestCount: waiting('sent'),
    createdAt: user.createdAt,
    ...personRecord(user),
  };
}

export function* writeBotRows(context: ServerContext): Rows {
  // The role index may hold a user without traits; that user yields null in place of a row, and
  // the list goes on.
  for (const user of context.store.users.find('role', 'bot')) {
    yield isBot(user) ? writeRow(botRecord(context, user)) : null;
  }
}
