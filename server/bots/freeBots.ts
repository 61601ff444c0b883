import type { ServerContext } from '../context.ts';
import { joinRefusal } from '../rooms/entry.ts';
import { isActedAs } from '../rooms/members.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';

type Bot = Readonly<User>;

const botsFor = (context: ServerContext, slug: string): Bot[] =>
  context.store.users
    .find('role', 'bot')
    .filter(({ bot, id }) => !bot?.excludedGames.includes(slug) && !isActedAs(context, id));

const anyOf = ({ random }: ServerContext, bots: Bot[]): Bot | undefined =>
  bots[Math.floor(random() * bots.length)];

/** Any bot that is in no room and plays this game. */
export const findIdleBot = (context: ServerContext, slug: string) =>
  anyOf(
    context,
    botsFor(context, slug).filter(({ id }) => !context.whereabouts.has(id)),
  );

/** A bot for people who wait in this room; when none is idle, one from a room that only bots are in. */
export function findCompanion(context: ServerContext, room: Readonly<Room>): Bot | undefined {
  const { store, whereabouts } = context;
  const able = botsFor(context, room.slug).filter((bot) => joinRefusal(context, bot, room) === null);
  const waitsForNobody = ({ id }: Bot) => {
    const other = store.rooms.first('member', id);
    return other?.fake !== undefined && other.matchId === null;
  };
  return (
    anyOf(
      context,
      able.filter(({ id }) => !whereabouts.has(id)),
    ) ?? anyOf(context, able.filter(waitsForNobody))
  );
}
