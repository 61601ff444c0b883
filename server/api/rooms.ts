/*
 * Lists, opens, shows and joins rooms, and invites friends into them. The functions of rooms/ keep
 * the rules of entry; these handlers choose the room and turn it into a record made for the
 * caller. Opening a room can be repeated with the same requestId without creating a second one.
 */
import { z } from 'zod';
import type { RoomMembership } from '#rules/records/room.ts';
import { userOrRefuse } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import { createRoom, invite, joinRoom, roomOrRefuse } from '../rooms/entry.ts';
import { capacityOf, listRooms, listVipRooms } from '../rooms/lists.ts';
import { memberOf } from '../rooms/members.ts';
import { roomRecord } from '../rooms/records.ts';
import { areFriends } from '../social/friends.ts';
import type { RouteFamily } from './api.ts';

/**
 * The body may be missing altogether, and so may the id in it; the room then opens without
 * protection against repeats.
 */
const openingShape = z.object({ requestId: z.string().min(1).max(64).optional() }).nullish();

export const rooms: RouteFamily = (api, context) => {
  const { store, memberships } = context;

  api.user('GET', '/games/:gameId/rooms', ({ param, query, user }) => {
    const gameId = param('gameId');
    if (!store.games.get(gameId)) throw new Refusal('Game not found', 404);
    const list = listRooms(context, user, gameId);
    // Without this flag the answer is the bare list; with it, an object that holds the list and
    // the capacity.
    const wantsCapacity = query(z.object({ includeCapacity: z.string().optional() })).includeCapacity;
    return wantsCapacity === 'true' ? { rooms: list, capacity: capacityOf(context, gameId) } : list;
  });
  api.user('POST', '/games/:gameId/rooms', ({ body, param, user }) => {
    const { requestId } = body(openingShape) ?? {};
    // A user who posts requestId "a" twice is found in the room of the first call and gets it
    // back. An absent id must not count as equal, or a user without a room would match undefined
    // with undefined.
    const own = store.rooms.first('member', user.id);
    // Repeated because the answer was lost with the connection.
    const isOpen = requestId !== undefined && own?.requestId === requestId;
    const room = isOpen ? own : createRoom(context, user, param('gameId'), { requestId });
    return roomRecord(context, room, user.id);
  });

  api.user('GET', '/rooms/current-membership', ({ user }): RoomMembership | null => memberships.get(user.id));
  api.user('GET', '/rooms/vip-access', ({ user }) => {
    // Stricter than the super VIP list of games: a staff role alone does not open this one.
    if (!user.superVip) throw new Refusal('Forbidden', 403);
    return listVipRooms(context, user);
  });
  // The two fixed paths above also fit this pattern; they are reached because a path without
  // parameters wins.
  api.user('GET', '/rooms/:roomId', ({ param, user }) =>
    roomRecord(context, roomOrRefuse(context, param('roomId')), user.id),
  );
  api.user('POST', '/rooms/:roomId/join', ({ param, user }) =>
    roomRecord(context, joinRoom(context, user, param('roomId')), user.id),
  );
  api.user('POST', '/rooms/:roomId/invitations', ({ body, param, user }) => {
    const { userId } = body(z.object({ userId: z.string('userId is required') }));
    const room = roomOrRefuse(context, param('roomId'));
    // Membership comes first, so an outsider learns neither whether a match is running nor whether
    // the guest exists.
    if (!memberOf(room, user.id)) throw new Refusal('You are not a member of this room', 403);
    // A matchId means that the room is already playing, and an invitation would lead to a closed
    // door.
    if (room.matchId) throw new Refusal('Cannot join a game in progress', 409);
    const guest = userOrRefuse(store, userId);
    if (!areFriends(context, user.id, guest.id)) throw new Refusal('Friend not found', 404);
    invite(context, room, guest.id);
    return { ok: true };
  });
};
