/*
 * Builds the staff's overview of all rooms in one pass over the store. The game name is looked up
 * by `gameId` and the seat limit by `slug`; a room whose game record is gone gets an empty name.
 */
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import type { ServerContext } from '../context.ts';
import { listedPlayers } from '../rooms/lists.ts';
import { playersOf, roomStatus } from '../rooms/records.ts';

export function listAllRooms(context: ServerContext): AdminRoomRecord[] {
  const { store } = context;
  return [...store.rooms.all()].map((room) => ({
    id: room.id,
    name: room.name,
    status: roomStatus(room),
    isLocked: room.settings.privateRoom === true,
    gameName: store.games.get(room.gameId)?.name ?? '',
    currentPlayerCount: room.members.length,
    maxPlayers: playersOf(room.slug).maxPlayers,
    createdAt: room.createdAt,
    players: listedPlayers(context, room),
  }));
}
