/*
 * Carries out what members and owners ask of a room: ready state, removal, ownership, teams and
 * settings. The commands throw a `Refusal` for what is not allowed before they store anything, so
 * a refused one leaves the room as it was. They build new values from the read-only room and,
 * apart from removal, hand them to `save`, which drops a result equal to the room. All of them
 * need a waiting room, one without a `matchId`.
 */
import { isDeepStrictEqual } from 'node:util';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { hasSubscription } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Room, RoomMember } from '../store/rooms.ts';
import { graceAlarm } from './leave.ts';
import { memberOf, withKeptSeat, withoutMember } from './members.ts';
import { playersOf } from './records.ts';
import { hasTeams, readRoomName, readSettings } from './roomSettings.ts';
import { tellMembers, tellRoom } from './tell.ts';

/** Stores and announces the room, unless `changes` leave it as it is: members would pay for every repeated command. */
function save(context: ServerContext, room: Readonly<Room>, changes: Partial<Room>) {
  // The merge is shallow: `members` or `settings` in `changes` replace the old value whole. The
  // comparison is by value, so freshly copied members that hold the same data count as unchanged.
  const changed = { ...room, ...changes };
  if (!isDeepStrictEqual(changed, room)) tellRoom(context, context.store.rooms.put(changed));
}

const changeMembers = ({ members }: Readonly<Room>, change: (member: RoomMember) => Partial<RoomMember>) =>
  members.map((member) => ({ ...member, ...change(member) }));

/**
 * A user who is not a member matches nobody here, so the room stays equal and `save` drops the
 * command without a refusal.
 */
export function setReady(context: ServerContext, room: Readonly<Room>, userId: UserId, isReady: boolean) {
  if (room.matchId) throw new Refusal('Ready state can only change in waiting rooms', 409);
  const members = changeMembers(room, (member) => (member.userId === userId ? { isReady } : {}));
  save(context, room, { members });
}

/**
 * The order within a pair matters: `refuseUnlessOwner` takes the first text for a user who is not
 * the owner and the second for a running match.
 */
const ownerRules = {
  settings: [
    'Only the room owner can update settings',
    'Settings can only be changed while the room is waiting',
  ],
  removal: [
    'Only the room owner can remove players',
    'Players can only be removed while the room is waiting',
  ],
  ownership: [
    'Only the room owner can transfer ownership',
    'Ownership can only be transferred while the room is waiting',
  ],
} as const;

function refuseUnlessOwner(room: Readonly<Room>, userId: UserId, subject: keyof typeof ownerRules) {
  const [notOwner, notWaiting] = ownerRules[subject];
  if (room.ownerId !== userId) throw new Refusal(notOwner, 403);
  if (room.matchId) throw new Refusal(notWaiting, 409);
}

function memberOrRefuse(room: Readonly<Room>, userId: UserId): RoomMember {
  const member = memberOf(room, userId);
  if (!member) throw new Refusal('That player is not in this room', 404);
  return member;
}

export function kick(context: ServerContext, room: Readonly<Room>, ownerId: UserId, userId: UserId) {
  refuseUnlessOwner(room, ownerId, 'removal');
  if (userId === ownerId) throw new Refusal('You cannot remove yourself from the room');
  const { isBot } = memberOrRefuse(room, userId);
  const now = context.now();
  const left = withoutMember(room, userId, now);
  // The lists change in the same put as the members. `joinRefusal` turns away an id in `kickedIds`
  // until `invite` takes it out again.
  const remaining = context.store.rooms.put({
    ...(isBot ? withKeptSeat(left, userId, now) : left),
    kickedIds: [...room.kickedIds, userId],
    invitedIds: room.invitedIds.filter((id) => id !== userId),
  });
  // A grace alarm still pending would later treat the user as absent from a room he is no longer
  // in.
  context.alarms.clear(graceAlarm(userId));
  context.voice.leave(userId);
  const news = { roomId: room.id, userId };
  // `remaining` does not list the removed user any more, so he gets his messages by `tellUser`.
  context.tellUser(userId, socketEvents.roomError, {
    roomId: room.id,
    message: 'شما از این اتاق اخراج شده‌اید',
  });
  context.tellUser(userId, socketEvents.roomUserLeft, news);
  tellMembers(context, remaining, socketEvents.roomUserLeft, news);
  tellRoom(context, remaining);
}

export function transferOwnership(
  context: ServerContext,
  room: Readonly<Room>,
  ownerId: UserId,
  userId: UserId,
) {
  refuseUnlessOwner(room, ownerId, 'ownership');
  if (userId === ownerId) throw new Refusal('You are already the room owner', 409);
  if (memberOrRefuse(room, userId).isBot) throw new Refusal('Forbidden', 403);
  // The old owner loses his ready state; the new one keeps his own.
  const members = changeMembers(room, (member) => (member.userId === ownerId ? { isReady: false } : {}));
  save(context, room, { members, ownerId: userId });
}

/**
 * Even and odd seats are the two teams. Moves the user to the first free seat of the other team, else swaps him with
 * the neighbour.
 */
export function changeTeam(context: ServerContext, room: Readonly<Room>, ownerId: UserId, userId: UserId) {
  refuseUnlessOwner(room, ownerId, 'settings');
  if (!hasTeams(room.slug)) throw new Refusal('Forbidden', 403);
  const { seatIndex } = memberOrRefuse(room, userId);
  const taken = new Set(room.members.map((member) => member.seatIndex));
  // Starts at the lowest seat of the other parity and goes up in twos. With four seats and 0, 1
  // and 2 taken, the user in seat 0 tries 1, then moves to 3.
  let target = (seatIndex + 1) % 2;
  while (taken.has(target)) target += 2;
  // The other team is full, so `^ 1` picks the neighbour in the pair. With all four seats taken,
  // the user in seat 2 tries 1, 3 and 5, then swaps with 3.
  if (target >= playersOf(room.slug).maxPlayers) target = seatIndex ^ 1;
  // Mapping both ways lets one pass handle a move and a swap; for a free target the second entry
  // matches no member.
  const seats = new Map([
    [seatIndex, target],
    [target, seatIndex],
  ]);
  const members = changeMembers(room, (member) => ({
    seatIndex: seats.get(member.seatIndex) ?? member.seatIndex,
  }));
  save(context, room, { members });
}

export function changeSettings(
  context: ServerContext,
  room: Readonly<Room>,
  user: Readonly<User>,
  wish: { settings?: unknown; name?: unknown },
) {
  refuseUnlessOwner(room, user.id, 'settings');
  const settings = readSettings(room.slug, wish.settings);
  // Tests the wished state, not the change: an owner whose subscription has ended cannot even
  // rename the room while the settings he sends are private.
  if (settings.privateRoom && !hasSubscription(user, context.now())) {
    throw new Refusal('اتاق خصوصی برای کاربرانی است که اشتراک فعال دارند.', 403);
  }
  save(context, room, { settings, name: readRoomName(wish.name) });
}
