import { randomUUID } from 'node:crypto';
import type { RoomChatMessage } from '#runtime/rules/records/social.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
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
) {
  const { now, store } = context;
  const { gameId, id: roomId, name, slug } = room;
  const last = store.roomMessages.find('room', roomId).at(-1);
  // Pages are split by time, so every message of a room has its own.
  const time = Math.max(now(), last ? Date.parse(last.createdAt) + 1 : 0);
  const posted = store.change(() => {
    if (!store.roomChats.get(roomId)) {
      store.roomChats.put({ id: roomId, name, gameId, maxPlayers: playersOf(slug).maxPlayers });
    }
    return store.roomMessages.put({
      id: randomUUID(),
      roomId,
      userUuid: author.id,
      userId: author.userId,
      name: author.fullName,
      message,
      createdAt: new Date(time).toISOString(),
    });
  });
  tellMembers(context, room, socketEvents.chatNewMessage, posted);
}

/** The newest messages, or those before `cursor` (milliseconds since the epoch). */
export function readRoomHistory(
  { store }: ServerContext,
  roomId: string,
  limit = historyPageSize,
  cursor = Number.POSITIVE_INFINITY,
): { roomId: string; messages: RoomChatMessage[]; hasMore: boolean } {
  const older = store.roomMessages
    .find('room', roomId)
    .filter(({ createdAt }) => Date.parse(createdAt) < cursor);
  return { roomId, messages: older.slice(-limit), hasMore: older.length > limit };
}
