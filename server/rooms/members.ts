import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import type { Match, Room } from '../store/rooms.ts';

export const memberOf = ({ members }: Pick<Room, 'members'>, userId: UserId) =>
  members.find((member) => member.userId === userId);

/** False for players who have left the match. */
export const playsIn = ({ players }: Pick<Match, 'players'>, userId: UserId) =>
  players.some(({ hasLeft, userUuid }) => userUuid === userId && !hasLeft);

/** A staff member acts as this bot just now, so it does nothing by itself. */
export const isImpersonated = ({ presence, store }: ServerContext, userId: UserId) =>
  presence.isConnected(userId) && store.users.get(userId)?.bot != null;

export const hasHumans = ({ members }: Pick<Room, 'members'>) => members.some(({ isBot }) => !isBot);

/** The next owner: who has been in the room longest, preferably a connected person. */
function nextOwner({ members, ownerId }: Pick<Room, 'members' | 'ownerId'>): UserId {
  const people = members.filter(({ isBot }) => !isBot);
  const next = people.find(({ disconnectedUntil }) => disconnectedUntil === null) ?? people[0] ?? members[0];
  return next?.userId ?? ownerId;
}

export function withoutMember(room: Readonly<Room>, userId: UserId, now: number): Room {
  const members = room.members.filter((member) => member.userId !== userId);
  const ownerId = room.ownerId === userId ? nextOwner({ members, ownerId: userId }) : room.ownerId;
  return { ...room, members, ownerId, quietSince: new Date(now).toISOString() };
}
