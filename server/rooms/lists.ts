import { getGameDefinition } from '#rules/catalogue.ts';
import type { GameCapacity, RoomListItem } from '#rules/records/room.ts';
import type { ListedRoomPlayer, VipRoomItem } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { personRecord } from '../players/account.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';
import { joinRefusal } from './entry.ts';
import { hasHumans, memberOf } from './members.ts';
import { playersOf, roomStatus } from './records.ts';

export function listRooms(context: ServerContext, user: Readonly<User>, gameId: string): RoomListItem[] {
  const { store } = context;
  const reported = new Set(store.reports.find('reporter', user.id).map(({ reportedId }) => reportedId));
  return store.rooms.find('game', gameId).map((room) => {
    const owner = store.users.get(room.ownerId);
    return {
      id: room.id,
      name: room.name,
      status: roomStatus(room),
      currentPlayerCount: room.members.length,
      maxPlayers: playersOf(room.slug).maxPlayers,
      isLocked: room.settings.privateRoom === true,
      canJoin: memberOf(room, user.id) !== undefined || joinRefusal(context, user, room) === null,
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
  return maxPlayers
    ? { maxPlayers, currentPlayers: rooms.reduce((sum, { members }) => sum + members.length, 0) }
    : null;
}

export const listedPlayers = ({ store }: ServerContext, { members }: Pick<Room, 'members'>) =>
  members.flatMap(({ isBot, userId }): ListedRoomPlayer[] => {
    const user = store.users.get(userId);
    if (!user) return [];
    const { id: userUuid, ...person } = personRecord(user);
    return [{ userUuid, ...person, isBot }];
  });

/** Rooms with a free seat, including private ones, newest first. */
export function listVipRooms(context: ServerContext): VipRoomItem[] {
  const { store } = context;
  const open = [...store.rooms.all()].filter(
    (room) => !room.matchId && hasHumans(room) && room.members.length < playersOf(room.slug).maxPlayers,
  );
  return open.reverse().map((room) => ({
    id: room.id,
    gameId: room.gameId,
    gameName: store.games.get(room.gameId)?.name ?? '',
    status: roomStatus(room),
    isLocked: room.settings.privateRoom === true,
    currentPlayerCount: room.members.length,
    maxPlayers: playersOf(room.slug).maxPlayers,
    createdAt: room.createdAt,
    players: listedPlayers(context, room),
  }));
}
