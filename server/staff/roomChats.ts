import { setImmediate as nextTurn } from 'node:timers/promises';
import type {
  BulkDeleteResult,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
} from '#rules/records/staffRooms.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { roomStatus } from '../rooms/records.ts';
import { readRoomHistory } from '../rooms/roomChat.ts';
import { tellMembers } from '../rooms/tell.ts';
import { eraseMessages } from '../social/eraseMessages.ts';

/** Chats of existing and deleted rooms, the latest message first. */
export function listRoomChats({ store }: ServerContext): RoomChatSummary[] {
  const chats = [...store.roomChats.all()].map(({ gameId, id, maxPlayers, name }): RoomChatSummary => {
    const room = store.rooms.get(id);
    const messages = store.roomMessages.find('room', id);
    return {
      id,
      name: room?.name ?? name,
      gameName: store.games.get(gameId)?.name ?? '',
      status: room ? roomStatus(room) : 'finished',
      messageCount: messages.length,
      roomDeleted: !room,
      currentPlayerCount: room?.members.length ?? 0,
      maxPlayers,
      lastMessageAt: messages.at(-1)?.createdAt ?? null,
    };
  });
  return chats.sort((a, b) => ((a.lastMessageAt ?? '') < (b.lastMessageAt ?? '') ? 1 : -1));
}

export function readModeratedRoom(
  context: ServerContext,
  roomId: string,
  limit: number,
  cursor: number,
): ModeratedPage<ModeratedRoomMessage> {
  const { hasMore, messages } = readRoomHistory(context, roomId, limit, cursor);
  return {
    hasMore,
    messages: messages.map(({ createdAt, id, message, name, userId, userUuid }) => {
      const avatarUrl = context.store.users.get(userUuid)?.avatarUrl ?? null;
      return { id, userUuid, userId, name, avatarUrl, message, createdAt };
    }),
  };
}

/** Deletes the messages of these rooms, also on the screens of their members. */
export async function clearRoomChats(context: ServerContext, roomIds: string[]): Promise<BulkDeleteResult> {
  const { store } = context;
  let deletedMessageCount = 0;
  for (const roomId of roomIds) {
    const messages = store.roomMessages.find('room', roomId);
    deletedMessageCount += messages.length;
    const erasing = eraseMessages(context, 'roomMessages', messages);
    const room = store.rooms.get(roomId);
    if (room) tellMembers(context, room, socketEvents.chatCleared, { roomId });
    else store.roomChats.delete(roomId);
    await erasing;
    // Hundreds of rooms at once would hold up the running matches.
    await nextTurn();
  }
  return { deletedRoomCount: roomIds.length, deletedMessageCount };
}
