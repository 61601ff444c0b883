/*
 * Lets users into rooms: it opens new ones, joins existing ones and records invitations. Creating
 * and joining follow the same order: test for refusals, take the user out of his old waiting room,
 * store the new membership, then start the grace period, tell the room and let a bot react. As the
 * tests come first, a refused user keeps his old place. `seatFor` answers both whether there is
 * space and which seat it is.
 */
import { randomUUID } from 'node:crypto';
import { getGameDefinition } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import { reactToEntry } from '../bots/flow/reactions.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Room, RoomMember } from '../store/rooms.ts';
import { accessRefusal, refuseDuringLockdown } from './access.ts';
import { startGracePeriod } from './connection.ts';
import { leaveRoom } from './leave.ts';
import { isImpersonated, memberOf, withKeptSeat, withMembers } from './members.ts';
import { playersOf } from './records.ts';
import { defaultSettings } from './roomSettings.ts';
import { tellRoom } from './tell.ts';
import { graceMs } from './timing.ts';

export function roomOrRefuse({ store }: ServerContext, roomId: string): Readonly<Room> {
  const room = store.rooms.get(roomId);
  if (!room) throw new Refusal('Room not found', 404, { code: 'ROOM_NOT_FOUND' });
  return room;
}

/** People may not enter the rooms that bots open for these games. */
export const isForBotsOnly = (slug: string) => getGameDefinition(slug)?.botRoomPolicy === 'full-bots-only';

/**
 * The first free seat, and who stays in the room; null when it is full, or kept for bots. In a full room a bot gives way to a
 * person.
 */
export function seatFor(
  context: ServerContext,
  { fake, members, slug }: Readonly<Room>,
  user: Readonly<User>,
) {
  if (fake && !user.bot && isForBotsOnly(slug)) return null;
  const isFull = members.length >= playersOf(slug).maxPlayers;
  // A bot that staff act as counts as a person, both when it wants to come in and when a bot has
  // to give way.
  const isPerson = user.bot === null || isImpersonated(context, user.id);
  // The last bot in member order goes, which need not be the one in the highest seat.
  const givesWay =
    isFull && isPerson
      ? members.findLast(({ isBot, userId }) => isBot && !isImpersonated(context, userId))
      : undefined;
  const staying = members.filter((member) => member !== givesWay);
  const taken = new Set(staying.map(({ seatIndex }) => seatIndex));
  // With seats 0, 1 and 3 taken this gives 2. When a full room gives up the bot in seat 1, the
  // newcomer gets seat 1. If nobody gives way, the count runs past the taken seats, but null is
  // returned instead.
  let seatIndex = 0;
  while (taken.has(seatIndex)) seatIndex += 1;
  return isFull && !givesWay ? null : { staying, seatIndex };
}

/** Why this user may not enter the room; null when he may. */
export function joinRefusal(
  context: ServerContext,
  user: Readonly<User>,
  room: Readonly<Room>,
): Refusal | null {
  const game = context.store.games.get(room.gameId);
  if (!game) return new Refusal('Game not found', 404);
  if (room.matchId) return new Refusal('Cannot join a game in progress', 409);
  if (room.kickedIds.includes(user.id)) return new Refusal('شما از این اتاق اخراج شده‌اید', 403);
  if (!seatFor(context, room, user)) return new Refusal('Room is full', 409);
  // `superVip` replaces an invitation, but does not help against an earlier removal or a full
  // room, as those tests come first.
  if (room.settings.privateRoom === true && !room.invitedIds.includes(user.id) && !user.superVip) {
    return new Refusal('ورود به این اتاق فقط با دعوت امکان‌پذیر است', 403);
  }
  return accessRefusal(context, user, game);
}

/** Removes the user from his waiting room; throws when he is in a running match. */
function leaveOtherRoom(context: ServerContext, user: Readonly<User>) {
  const other = context.store.rooms.first('member', user.id);
  // `leaveRoom` would take him out of the running match for good, so this test has to come before
  // it.
  if (other?.matchId) throw new Refusal('You are already in another room', 409);
  if (other) leaveRoom(context, other, user.id);
}

function newMember(context: ServerContext, user: Readonly<User>, seatIndex: number): RoomMember {
  const isBot = user.bot !== null;
  // A bot needs no connection. A person without one starts as a disconnected member and has
  // `graceMs` from now to appear before his grace alarm goes off.
  const isHere = isBot || context.presence.isConnected(user.id);
  return {
    id: randomUUID(),
    userId: user.id,
    isBot,
    seatIndex,
    isReady: false,
    cancelRequested: false,
    joinedAt: new Date(context.now()).toISOString(),
    disconnectedUntil: isHere ? null : new Date(context.now() + graceMs).toISOString(),
    leavesAt: null,
  };
}

/** Lets a bot that has come in behave as staff have drawn it. */
function announceBot(context: ServerContext, room: Readonly<Room>, user: Readonly<User>) {
  // `reactToEntry` takes the id that `newMember` has drawn, not the user's, so the member is
  // looked up in the stored room.
  const member = user.bot && memberOf(room, user.id);
  if (member) reactToEntry(context, room.id, member.id);
}

export function createRoom(
  context: ServerContext,
  user: Readonly<User>,
  gameId: string,
  { fake, requestId }: Pick<Room, 'fake' | 'requestId'> = {},
): Readonly<Room> {
  const { now, store } = context;
  const game = store.games.get(gameId);
  if (!game) throw new Refusal('Game not found', 404);
  const refusal = accessRefusal(context, user, game);
  if (refusal) throw refusal;
  refuseDuringLockdown(context, [user]);
  leaveOtherRoom(context, user);
  const createdAt = new Date(now()).toISOString();
  // The owner is stored by `user.id`; `user.userId` is a different field and serves as the room's
  // name when `fullName` is empty. `fake` and `requestId` stay undefined unless the caller passes
  // them.
  const room = store.rooms.put({
    id: randomUUID(),
    gameId,
    slug: game.slug,
    name: user.fullName || user.userId,
    ownerId: user.id,
    settings: defaultSettings(game.slug),
    members: [newMember(context, user, 0)],
    kickedIds: [],
    invitedIds: [],
    matchId: null,
    lastFinish: null,
    quietSince: createdAt,
    createdAt,
    fake,
    requestId,
  });
  // Does nothing for a bot or a connected user, whose `disconnectedUntil` is null.
  startGracePeriod(context, room, user.id);
  tellRoom(context, room);
  announceBot(context, room, user);
  return room;
}

/** Does nothing for a user who is a member already. */
export function joinRoom(context: ServerContext, user: Readonly<User>, roomId: string): Readonly<Room> {
  const { now, store } = context;
  const room = roomOrRefuse(context, roomId);
  // Has to come before the refusals: a member may return while the match runs, which `joinRefusal`
  // does not allow a newcomer. Further down, `leaveOtherRoom` would find this very room and take
  // him out of it.
  if (memberOf(room, user.id)) return room;
  const refusal = joinRefusal(context, user, room);
  if (refusal) throw refusal;
  leaveOtherRoom(context, user);
  // `joinRefusal` has already tested for a seat; here the seat itself and the staying members are
  // needed.
  const seat = seatFor(context, room, user);
  if (!seat) throw new Refusal('Room is full', 409);
  // One put drops the bot that gives way and seats the newcomer, whose own kept seat is used up. A
  // person's entry clears `fake`, so `closeRoomIfDeserted` no longer spares the room for the bots
  // in it once the people have gone.
  const joined = store.rooms.put({
    ...withMembers(room, [...seat.staying, newMember(context, user, seat.seatIndex)]),
    keptSeats: room.keptSeats?.filter(({ userId }) => userId !== user.id),
    quietSince: new Date(now()).toISOString(),
    fake: user.bot ? room.fake : undefined,
  });
  startGracePeriod(context, joined, user.id);
  tellRoom(context, joined);
  announceBot(context, joined, user);
  return joined;
}

/** Allows the guest to enter a private room, and one from which he was removed. Bots leave him a seat. */
export function invite(context: ServerContext, room: Readonly<Room>, guestId: UserId) {
  const { now, store } = context;
  // Both lists have to change: `joinRefusal` looks at `kickedIds` first, so an invitation alone
  // would not let a removed guest back in. The `Set` keeps a guest who is invited twice in the
  // list once.
  store.rooms.put({
    ...withKeptSeat(room, guestId, now()),
    invitedIds: [...new Set([...room.invitedIds, guestId])],
    kickedIds: room.kickedIds.filter((id) => id !== guestId),
    quietSince: new Date(now()).toISOString(),
  });
}
