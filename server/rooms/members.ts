import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import type { Match, Room, RoomMember } from '../store/rooms.ts';
import { keptSeatMs } from './timing.ts';

export const memberOf = ({ members }: Pick<Room, 'members'>, userId: UserId) =>
  members.find((member) => member.userId === userId);

/** False for players who have left the match. */
export const playsIn = ({ players }: Pick<Match, 'players'>, userId: UserId) =>
  players.some(({ hasLeft, userUuid }) => userUuid === userId && !hasLeft);

/** A staff member acts as this bot just now, so it does nothing by itself. */
export const isImpersonated = ({ presence, store }: ServerContext, userId: UserId) =>
  presence.isConnected(userId) && store.users.get(userId)?.bot != null;

/**
 * The room as its owner may start it. Bots that play by themselves get ready soon after they have come, so one that comes
 * in at that moment does not hold him up. After a match they first decide whether to stay.
 */
export function withBotsReady(context: ServerContext, room: Readonly<Room>): Room {
  const isAboutToBe = ({ isBot, leavesAt, userId }: RoomMember) =>
    isBot && !leavesAt && !isImpersonated(context, userId);
  const members = room.members.map((member) => (isAboutToBe(member) ? { ...member, isReady: true } : member));
  return { ...room, members };
}

export const hasHumans = ({ members }: Pick<Room, 'members'>) => members.some(({ isBot }) => !isBot);

/** The next owner: who has been in the room longest, preferably a connected person. */
function nextOwner({ members, ownerId }: Pick<Room, 'members' | 'ownerId'>): UserId {
  const people = members.filter(({ isBot }) => !isBot);
  const next = people.find(({ disconnectedUntil }) => disconnectedUntil === null) ?? people[0] ?? members[0];
  return next?.userId ?? ownerId;
}

/** The room with these members; it gets another owner when the present one is not among them. */
export function withMembers(room: Readonly<Room>, members: RoomMember[]): Room {
  const ownerId = memberOf({ members }, room.ownerId) ? room.ownerId : nextOwner({ ...room, members });
  return { ...room, members, ownerId };
}

export function withoutMember(room: Readonly<Room>, userId: UserId, now: number): Room {
  const members = room.members.filter((member) => member.userId !== userId);
  return { ...withMembers(room, members), quietSince: new Date(now).toISOString() };
}

export function withKeptSeat(room: Readonly<Room>, userId: UserId, now: number): Room {
  const others = (room.keptSeats ?? []).filter((seat) => seat.userId !== userId);
  return {
    ...room,
    keptSeats: [...others, { userId, until: new Date(now + keptSeatMs).toISOString() }],
  };
}

/** Number of seats that bots may not take now. */
export const countKeptSeats = ({ keptSeats = [], members }: Readonly<Room>, now: number) =>
  keptSeats.filter(({ until, userId }) => now < Date.parse(until) && !memberOf({ members }, userId)).length;
