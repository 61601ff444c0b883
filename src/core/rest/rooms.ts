/*
 * Lists, creates and reads game rooms and handles joining and invitations, one request per
 * function. Only the room list reshapes its answer; the others hand on what `callApi` returns.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { GameRoomsAnswer } from '#rules/rest/rooms.ts';
import { callApi } from './client.ts';

export async function getGameRooms(gameId: string, token: string): Promise<GameRoomsAnswer> {
  // Without `as const` the value would widen from 'true' to any string.
  const query = { includeCapacity: 'true' } as const;
  const answer = await callApi('GET', '/games/:gameId/rooms', { token, params: { gameId }, query });
  // The server may answer with a bare array. It is wrapped with a null capacity, so callers see
  // one shape but must cope with null.
  return Array.isArray(answer) ? { rooms: answer, capacity: null } : answer;
}

export const postGameRooms = (gameId: string, requestId: string, token: string) =>
  callApi('POST', '/games/:gameId/rooms', { token, params: { gameId }, body: { requestId } });

export const getRoom = (roomId: string, token: string) =>
  callApi('GET', '/rooms/:roomId', { token, params: { roomId } });

/** Null while the user is in no room. */
export const getRoomsCurrentMembership = (token: string) =>
  callApi('GET', '/rooms/current-membership', { token });

export const postRoomJoin = (roomId: string, token: string) =>
  callApi('POST', '/rooms/:roomId/join', { token, params: { roomId }, body: {} });

export const postRoomInvitations = (roomId: string, userId: UserId, token: string) =>
  callApi('POST', '/rooms/:roomId/invitations', { token, params: { roomId }, body: { userId } });

export const getRoomsVipAccess = (token: string) => callApi('GET', '/rooms/vip-access', { token });
