/*
 * Stores the chat messages of rooms, sends them to the members and reads them back page by page. A
 * message goes into the store first and out to the members afterwards, so both get the same
 * record.
 */
import { randomUUID } from 'node:crypto';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { nextMessageTime, pageBefore } from '../social/messagePages.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';
import { playersOf } from './records.ts';
import { tellMembers } from './tell.ts';

export const historyPageSize = 20;

/** Stores the message and sends it to all members, including its author. `message` must have been checked. */
export function postRoomMessage(
  context: ServerContext,
  room: Readonly<Room>,
  author: Readonly<User>,
  message: string,
  id: string = randomUUID(),
) {
  const { now, store } = context;
  const { gameId, id: roomId, name, slug } = room;
  // The room's last message counts here as well as the clock, because the history is paged by
  // time.
  const createdAt = nextMessageTime(store.roomMessages.last('room', roomId), now());
  const posted = store.change(() => {
    // Written with the first message only, in the same change as that message. Later messages
    // leave the name kept here as it is.
    if (!store.roomChats.get(roomId)) {
      store.roomChats.put({ id: roomId, name, gameId, maxPlayers: playersOf(slug).maxPlayers });
    }
    return store.roomMessages.put({
      id,
      roomId,
      userUuid: author.id,
      userId: author.userId,
      name: author.fullName,
      message,
      createdAt,
    });
  });
  tellMembers(context, room, socketEvents.chatNewMessage, posted);
  return posted;
}

/** The newest messages, or those before `cursor` (milliseconds since the epoch). */
export function readRoomHistory(
  { store }: ServerContext,
  roomId: string,
  limit = historyPageSize,
  cursor = Number.POSITIVE_INFINITY,
): { roomId: string; messages: RoomChatMessage[]; hasMore: boolean } {
  // With the default cursor of infinity no message is too late, so the page holds the newest ones.
  return { roomId, ...pageBefore(store.roomMessages.find('room', roomId), limit, cursor) };
}
