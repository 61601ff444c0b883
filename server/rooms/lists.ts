/*
 * Builds the lists of rooms that clients see and counts the people in a game. Each call reads the
 * store afresh and changes nothing. Counts are made from the viewer's side: seatFor tells which
 * members would stay if he came in, so a waiting room for two that holds a person and a bot shows
 * 1 to an outsider when the bot would give way to him.
 */
import { getGameDefinition } from '#rules/catalogue.ts';
import type { GameCapacity, RoomListItem } from '#rules/records/room.ts';
import type { ListedRoomPlayer, VipRoomItem } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';
import { joinRefusal, seatFor } from './entry.ts';
import { hasHumans, memberOf } from './members.ts';
import { playersOf, roomStatus } from './records.ts';

/** Number of members who stay when the user joins: a bot may leave its seat to him. */
const countBeside = (context: ServerContext, room: Readonly<Room>, user: Readonly<User>) =>
  (seatFor(context, room, user)?.staying ?? room.members).length;

export function listRooms(context: ServerContext, user: Readonly<User>, gameId: string): RoomListItem[] {
  const { store } = context;
  // Collected once for the whole list, so that marking a room needs no further query of the
  // reports.
  const reported = new Set(store.reports.find('reporter', user.id).map(({ reportedId }) => reportedId));
  return store.rooms.find('game', gameId).map((room) => {
    const owner = store.users.get(room.ownerId);
    // A member sees the real number of members, as does anyone looking at a room with a running
    // match; an outsider looking at a waiting room sees how many would stay beside him. A member
    // also counts as able to join without asking joinRefusal, since he has his seat already.
    const isMember = memberOf(room, user.id) !== undefined;
    return {
      id: room.id,
      name: room.name,
      status: roomStatus(room),
      currentPlayerCount: isMember || room.matchId ? room.members.length : countBeside(context, room, user),
      maxPlayers: playersOf(room.slug).maxPlayers,
      isLocked: room.settings.privateRoom === true,
      canJoin: isMember || joinRefusal(context, user, room) === null,
      wasRemoved: room.kickedIds.includes(user.id),
      hasReportedPlayer: room.members.some(({ userId }) => reported.has(userId)),
      ownerId: room.ownerId,
      ownerUserId: owner?.userId ?? '',
      ownerAvatarUrl: owner?.avatarUrl ?? null,
      hasHumanPlayers: hasHumans(room),
      players: room.members.map(({ isBot }) => ({ isBot })),
      createdAt: room.createdAt,
    };
  });
}

/** Null for games without a limit on the number of people. */
export function capacityOf({ store }: ServerContext, gameId: string): GameCapacity | null {
  const maxPlayers = getGameDefinition(store.games.get(gameId)?.slug ?? '')?.maxConcurrentPlayers;
  const rooms = store.rooms.find('game', gameId);
  // Bots count like people here: rooms with 2 and 3 members give 5. A limit of 0 gives null, just
  // like a missing one.
  return maxPlayers
    ? { maxPlayers, currentPlayers: rooms.reduce((sum, { members }) => sum + members.length, 0) }
    : null;
}

export const listedPlayers = ({ store }: ServerContext, { members }: Pick<Room, 'members'>) =>
  members.flatMap(({ isBot, userId }): ListedRoomPlayer[] => {
    const user = store.users.get(userId);
    // A member without an account is left out, so this list can be shorter than the room's member
    // list.
    if (!user) return [];
    const { id: userUuid, ...person } = personRecord(user);
    return [{ userUuid, ...person, isBot }];
  });

/** Rooms with a seat for the user, including private ones, newest first. */
export function listVipRooms(context: ServerContext, user: Readonly<User>): VipRoomItem[] {
  const { store } = context;
  // Private rooms come in because joinRefusal is not asked, only whether seatFor finds a place.
  const open = [...store.rooms.all()].filter(
    (room) => !room.matchId && hasHumans(room) && seatFor(context, room, user),
  );
  // Newest first holds as long as the store yields rooms in the order they were made. The reversal
  // happens in place, on the array that the filter has just made.
  return open.reverse().map((room) => ({
    id: room.id,
    gameId: room.gameId,
    gameName: store.games.get(room.gameId)?.name ?? '',
    status: roomStatus(room),
    isLocked: room.settings.privateRoom === true,
    currentPlayerCount: countBeside(context, room, user),
    maxPlayers: playersOf(room.slug).maxPlayers,
    createdAt: room.createdAt,
    players: listedPlayers(context, room),
  }));
}
