/*
 * Lets staff list and delete rooms and read or clear the chats in them and between users. The room
 * list goes through `getListWithEtag`, so the caller passes back the version it holds; messages
 * come in pages, each asked for with the options of `PageOptions`. The other calls are single
 * requests through `callApi`.
 */
import type {
  AdminRoomRecord,
  BulkDeleteResult,
  ModeratedDirectMessage,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
  UserChatPair,
} from '#runtime/rules/records/staffRooms.ts';
import { callApi } from './client.ts';
import { getListWithEtag } from './listVersion.ts';
import { apiPath, withQuery } from './path.ts';

/** `before` is the `createdAt` of the oldest message held. */
interface PageOptions {
  before?: string;
  limit?: number;
}

/**
 * Copies just these two fields, so other properties on the object passed in don't end up in the
 * address.
 */
const pageQuery = ({ before, limit }: PageOptions) => ({ before, limit });

/**
 * Pass null for `etag` on the first read. When the answer says `notModified`, its `items` are
 * empty and the caller must keep the list it already has.
 */
export const getAdminRooms = (token: string, etag: string | null) =>
  getListWithEtag<AdminRoomRecord>('/admin/rooms', token, etag);

export const deleteAdminRoom = (roomId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/admin/rooms/${roomId}`, { token });

export const getAdminRoomChats = (token: string) =>
  callApi<RoomChatSummary[]>('GET', '/admin/room-chats', { token });

/** Deletes the chats of rooms with fewer messages than the threshold. */
export const postAdminRoomChatsBulkDelete = (token: string, messageThreshold: number) =>
  callApi<BulkDeleteResult>('POST', '/admin/room-chats/bulk-delete', { token, body: { messageThreshold } });

export const getAdminRoomMessages = (roomId: string, token: string, options: PageOptions = {}) =>
  callApi<ModeratedPage<ModeratedRoomMessage>>(
    'GET',
    withQuery(apiPath`/admin/rooms/${roomId}/messages`, pageQuery(options)),
    { token },
  );

export const deleteAdminRoomMessages = (roomId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/admin/rooms/${roomId}/messages`, { token });

export const getAdminUserChats = (token: string) =>
  callApi<UserChatPair[]>('GET', '/admin/user-chats', { token });

export const getAdminUserChatMessages = (
  userA: string,
  userB: string,
  token: string,
  options: PageOptions = {},
) =>
  callApi<ModeratedPage<ModeratedDirectMessage>>(
    'GET',
    withQuery(apiPath`/admin/user-chats/${userA}/${userB}/messages`, pageQuery(options)),
    { token },
  );

/**
 * Three strings in a row: the two users come first, in the order of the path, then the token.
 */
export const postAdminUserChatMessagesAdminSeen = (userA: string, userB: string, token: string) =>
  callApi<object>('POST', apiPath`/admin/user-chats/${userA}/${userB}/messages/admin-seen`, { token });
