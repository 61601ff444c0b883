import type { ServerContext } from '../../context.ts';
import { isImpersonated } from '../../rooms/members.ts';
import type { User } from '../../store/accounts.ts';
import type { Room, RoomMember } from '../../store/rooms.ts';

/** A bot in its room as both are just now. */
export interface Place {
  room: Readonly<Room>;
  member: Readonly<RoomMember>;
  bot: Readonly<User>;
}

/** Null when the bot has left, also if it has come back since, and while a staff member acts as it. */
export function findPlace(context: ServerContext, roomId: string, memberId: string): Place | null {
  const room = context.store.rooms.get(roomId);
  const member = room?.members.find(({ id }) => id === memberId);
  const bot = context.store.users.get(member?.userId ?? '');
  return room && member && bot && !isImpersonated(context, bot.id) ? { room, member, bot } : null;
}

/**
 * The bot with whom the conversation is: the latest one that a person spoke to. For a person without company it is
 * before that the bot that has been there longest.
 */
export function findAddressee(
  { botMemory }: Pick<ServerContext, 'botMemory'>,
  { id, members }: Readonly<Room>,
): RoomMember | undefined {
  const latest = members.find((member) => member.id === botMemory.addressees.get(id));
  const isAlone = members.filter(({ isBot }) => !isBot).length === 1;
  return latest ?? (isAlone ? members.find(({ isBot }) => isBot) : undefined);
}
