/*
 * Lets staff view and delete rooms, room messages and private chats between two users. The room
 * list goes through `getListWithEtag` to avoid loading an unchanged list again; the rest uses
 * `callApi` directly. Message lists are read in pages.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { PageQuery } from '#rules/rest/staff/adminRooms.ts';
import { callApi } from '../client.ts';
import { getListWithEtag } from '../listVersion.ts';

/**
 * Pass the ETag of the list at hand, or null without one. When `notModified` is true, `items` is
 * empty and the caller must keep its own list.
 */
export const getAdminRooms = (token: string, etag: string | null) =>
  getListWithEtag('/admin/rooms', token, etag);

export const deleteAdminRoom = (roomId: string, token: string) =>
  callApi('DELETE', '/admin/rooms/:roomId', { token, params: { roomId } });

export const getAdminRoomChats = (token: string) => callApi('GET', '/admin/room-chats', { token });

/** Deletes the chats of rooms with fewer messages than the threshold. */
export const postAdminRoomChatsBulkDelete = (token: string, messageThreshold: number) =>
  callApi('POST', '/admin/room-chats/bulk-delete', { token, body: { messageThreshold } });

export const getAdminRoomMessages = (roomId: string, token: string, options: PageQuery = {}) =>
  callApi('GET', '/admin/rooms/:roomId/messages', {
    token,
    params: { roomId },
    query: { before: options.before, limit: options.limit },
  });

/**
 * Targets the messages below the room, while `deleteAdminRoom` targets the room itself.
 */
export const deleteAdminRoomMessages = (roomId: string, token: string) =>
  callApi('DELETE', '/admin/rooms/:roomId/messages', { token, params: { roomId } });

/**
 * Filters that are off become undefined: an empty search with `unseenOnly` false sets neither, and
 * `unseenOnly` true is sent as '1', not as "true".
 */
export const getAdminUserChats = (
  token: string,
  { search, unseenOnly }: { search: string; unseenOnly: boolean },
) =>
  callApi('GET', '/admin/user-chats', {
    token,
    query: { search: search || undefined, unseenOnly: unseenOnly ? '1' : undefined },
  });

export const getAdminUserChatMessages = (
  userA: UserId,
  userB: UserId,
  token: string,
  options: PageQuery = {},
) =>
  callApi('GET', '/admin/user-chats/:userA/:userB/messages', {
    token,
    params: { userA, userB },
    query: { before: options.before, limit: options.limit },
  });

export const postAdminUserChatMessagesAdminSeen = (userA: UserId, userB: UserId, token: string) =>
  callApi('POST', '/admin/user-chats/:userA/:userB/messages/admin-seen', { token, params: { userA, userB } });
