/*
 * Lets staff watch and close rooms, and administrators read and clear the chats of rooms and the
 * private chats between two users. Lists of rooms and room chats are polled lists, written from
 * the store and keyed by its revisions. The list of private chats depends on the search of each
 * call, so its rows are made per request and handed to a shared list answer. Messages are read in
 * pages, with a cursor.
 */
import { z } from 'zod';
import { Refusal } from '../../refusal.ts';
import { roomOrRefuse } from '../../rooms/entry.ts';
import { closeRoom } from '../../rooms/leave.ts';
import { markModerated } from '../../social/directMessages.ts';
import { readCursor } from '../../social/messagePages.ts';
import { createListAnswer, createPolledList, writeRow } from '../../staff/polledList.ts';
import {
  clearRoomChats,
  clearSmallChats,
  readModeratedRoom,
  writeRoomChatRows,
} from '../../staff/roomChats.ts';
import { listAllRooms } from '../../staff/rooms.ts';
import { readUserChat, userChatRows } from '../../staff/userChats.ts';
import { pairKey } from '../../store/social.ts';
import type { RouteFamily } from '../api.ts';

const page = z.object({
  limit: z.coerce.number().int().min(1).max(100).catch(20).default(20),
  before: z.string().optional(),
});
const userChatQuery = z.object({ search: z.string().default(''), unseenOnly: z.string().optional() });
const bulk = z.object({ messageThreshold: z.int().min(1) });

export const adminRooms: RouteFamily = (api, context) => {
  const { store } = context;
  const rooms = createPolledList(
    () => store.rooms.revision + store.users.revision + store.games.revision,
    () => listAllRooms(context).map(writeRow),
  );

  // This list also takes its etag from the query.
  api.staff('GET', '/admin/rooms', (call) =>
    rooms.answer(call, call.query(z.object({ etag: z.string().optional() })).etag),
  );
  api.staff('DELETE', '/admin/rooms/:roomId', ({ param }) => {
    closeRoom(context, roomOrRefuse(context, param('roomId')), 'پشتیبانی این اتاق را بست.');
    return {};
  });

  const roomChats = createPolledList(
    () =>
      store.roomChats.revision + store.roomMessages.revision + store.rooms.revision + store.games.revision,
    () => writeRoomChatRows(context),
  );
  const answerWithList = createListAnswer();

  api.admin('GET', '/admin/room-chats', (call) => roomChats.answer(call));
  api.admin('GET', '/admin/rooms/:roomId/messages', ({ param, query }) => {
    const { before, limit } = query(page);
    return readModeratedRoom(context, param('roomId'), limit, readCursor(before));
  });
  api.admin('DELETE', '/admin/rooms/:roomId/messages', async ({ param }) => {
    // The chat is looked up by the room's id among the stored chats, not among the open rooms.
    const chat = store.roomChats.get(param('roomId'));
    if (!chat) throw new Refusal('Room not found', 404);
    return clearRoomChats(context, [chat.id]);
  });
  api.admin('POST', '/admin/room-chats/bulk-delete', ({ body }) =>
    clearSmallChats(context, body(bulk).messageThreshold),
  );

  api.admin('GET', '/admin/user-chats', (call) => {
    const { search, unseenOnly } = call.query(userChatQuery);
    // Just the value `1` switches the filter on; `0` or `true` leave it off.
    return answerWithList(call, userChatRows(context, { search, unseenOnly: unseenOnly === '1' }));
  });
  api.admin('GET', '/admin/user-chats/:userA/:userB/messages', ({ param, query }) => {
    const { before, limit } = query(page);
    return readUserChat(context, pairKey(param('userA'), param('userB')), limit, readCursor(before));
  });
  // Seen is set by a request of its own, separate from the one that reads the messages.
  api.admin('POST', '/admin/user-chats/:userA/:userB/messages/admin-seen', async ({ param }) => {
    await markModerated(store, pairKey(param('userA'), param('userB')));
    return {};
  });
};
