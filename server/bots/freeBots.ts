import type { ServerContext } from '../context.ts';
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

/** Any bot that is in no room and plays this game. */
export const findIdleBot = (context: ServerContext, slug: string) =>
  findBot(context, slug, ({ id }) => !context.memberships.has(id));

/** A bot for people who wait in this room; when none is idle, one from a room that only bots are in. */
export function findCompanion(context: ServerContext, room: Readonly<Room>): Bot | undefined {
  const { store, memberships } = context;
  const mayJoin = (bot: Bot) => joinRefusal(context, bot, room) === null;
  const waitsForNobody = ({ id }: Bot) => {
    const other = store.rooms.first('member', id);
    return other?.fake !== undefined && other.matchId === null;
  };
  return (
    findBot(context, room.slug, (bot) => !memberships.has(bot.id) && mayJoin(bot)) ??
    findBot(context, room.slug, (bot) => waitsForNobody(bot) && mayJoin(bot))
  );
}
