import type { ServerContext } from '../context.ts';
import { isBeginner } from '../matches/newcomers.ts';
import { joinRefusal } from '../rooms/entry.ts';
import { isImpersonated } from '../rooms/members.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';

type Bot = Readonly<User>;

/** The first suitable bot from a random place on: many rooms ask for one at the same moment. */
function findBot(context: ServerContext, slug: string, isSuitable: (bot: Bot) => boolean): Bot | undefined {
  const bots = context.store.users.find('role', 'bot');
  const start = Math.floor(context.random() * bots.length);
  return [...bots.slice(start), ...bots.slice(0, start)].find(
    (user) =>
      !user.bot?.excludedGames.includes(slug) && !isImpersonated(context, user.id) && isSuitable(user),
  );
}

/** Any bot that is in no room and plays this game; with a room, one that may enter it. */
export const findIdleBot = (context: ServerContext, slug: string, room?: Readonly<Room>) =>
  findBot(
    context,
    slug,
    (bot) => !context.memberships.has(bot.id) && (!room || joinRefusal(context, bot, room) === null),
  );

/**
 * A bot for people who wait in this room, for beginners an easy one if possible. When none is idle, one from a room that
 * only bots are in.
 */
export function findCompanion(context: ServerContext, room: Readonly<Room>): Bot | undefined {
  const { gameId, members, slug } = room;
  const waitsForNobody = ({ id }: Bot) => {
    const other = context.store.rooms.first('member', id);
    return other?.fake !== undefined && other.matchId === null;
  };
  const isIdle = ({ id }: Bot) => !context.memberships.has(id);
  const find = (isWanted: (bot: Bot) => boolean) =>
    findBot(context, slug, (bot) => isWanted(bot) && joinRefusal(context, bot, room) === null);
  const hasBeginner = members.some(({ isBot, userId }) => !isBot && isBeginner(context, userId, gameId));
  const easyBot = hasBeginner ? find((bot) => bot.bot?.difficulty === 'easy' && isIdle(bot)) : undefined;
  return easyBot ?? find(isIdle) ?? find(waitsForNobody);
}
