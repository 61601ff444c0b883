import type { GameCapacity, RoomListItem, RoomMembership, RoomRecord } from '#runtime/rules/records/room.ts';
import type { VipAccessRoom } from '#runtime/rules/records/staffRooms.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

interface GameRoomsAnswer {
  rooms: RoomListItem[];
  capacity: GameCapacity | null;
}

export async function getGameRooms(gameId: string, token: string): Promise<GameRoomsAnswer> {
  const path = `${apiPath`/games/${gameId}/rooms`}?includeCapacity=true`;
  const answer = await callApi<GameRoomsAnswer | RoomListItem[]>('GET', path, { token });
  return Array.isArray(answer) ? { rooms: answer, capacity: null } : answer;
}

export const postGameRooms = (gameId: string, token: string) =>
  callApi<RoomRecord>('POST', apiPath`/games/${gameId}/rooms`, { token, body: {} });

export const getRoom = (roomId: string, token: string) =>
  callApi<RoomRecord>('GET', apiPath`/rooms/${roomId}`, { token });

/** Null while the user is in no room. */
export const getRoomsCurrentMembership = (token: string) =>
  callApi<RoomMembership | null>('GET', '/rooms/current-membership', { token });

export const postRoomJoin = (roomId: string, token: string) =>
  callApi<RoomRecord>('POST', apiPath`/rooms/${roomId}/join`, { token, body: {} });

export const postRoomInvitations = (roomId: string, userId: string, token: string) =>
  callApi<object>('POST', apiPath`/rooms/${roomId}/invitations`, { token, body: { userId } });

export const getRoomsVipAccess = (token: string) =>
  callApi<VipAccessRoom[]>('GET', '/rooms/vip-access', { token });
