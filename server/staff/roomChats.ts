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
import { tellMembers } from '../rooms/tell.ts';
import { eraseMessages, removeFiles } from '../social/eraseMessages.ts';
import { pageBefore } from '../social/messagePages.ts';
import type { RoomChat } from '../store/social.ts';
import type { Store } from '../store.ts';
import { createRowWriter, type Rows } from './polledList.ts';

export const countMessages = (store: Store, { closed, id }: Readonly<RoomChat>) =>
  closed?.messageCount ?? store.roomMessages.count('room', id);

/** Chats of existing and deleted rooms, the latest message first. */
export function createRoomChatRows({ store }: ServerContext) {
  const writeRow = createRowWriter();
  return function* (): Rows {
    const chats = Array.from(store.roomChats.all(), (chat) => {
      const { closed, id } = chat;
      const last = closed ? closed.lastMessageAt : store.roomMessages.last('room', id)?.createdAt;
      return { chat, lastMessageAt: last ?? null };
    });
    chats.sort((a, b) => ((a.lastMessageAt ?? '') < (b.lastMessageAt ?? '') ? 1 : -1));
    for (const { chat, lastMessageAt } of chats) {
      const { gameId, id, maxPlayers, name } = chat;
      const room = store.rooms.get(id);
      const gameName = store.games.get(gameId)?.name ?? '';
      const messageCount = countMessages(store, chat);
      yield writeRow(
        [chat, room, gameName, messageCount, lastMessageAt],
        (): RoomChatSummary => ({
          id,
          name: room?.name ?? name,
          gameName,
          status: room ? roomStatus(room) : 'finished',
          messageCount,
          roomDeleted: !room,
          currentPlayerCount: room?.members.length ?? 0,
          maxPlayers,
          lastMessageAt,
        }),
      );
    }
  };
}

export function readModeratedRoom(
  { store }: ServerContext,
  roomId: string,
  limit: number,
  cursor: number,
): ModeratedPage<ModeratedRoomMessage> {
  const all = store.closedChats.get(roomId)?.messages ?? store.roomMessages.find('room', roomId);
  const { hasMore, messages } = pageBefore(all, limit, cursor);
  return {
    hasMore,
    messages: messages.map(({ createdAt, id, message, name, userId, userUuid }) => {
      const avatarUrl = store.users.get(userUuid)?.avatarUrl ?? null;
      return { id, userUuid, userId, name, avatarUrl, message, createdAt };
    }),
  };
}

/** Deletes the messages of these rooms, also on the screens of their members. */
export async function clearRoomChats(context: ServerContext, roomIds: string[]): Promise<BulkDeleteResult> {
  const { store } = context;
  let deletedMessageCount = 0;
  for (const roomId of roomIds) {
    const chat = store.roomChats.get(roomId);
    if (!chat) continue;
    deletedMessageCount += countMessages(store, chat);
    const room = store.rooms.get(roomId);
    if (room) {
      const erasing = eraseMessages(context, 'roomMessages', store.roomMessages.find('room', roomId));
      tellMembers(context, room, socketEvents.chatCleared, { roomId });
      await erasing;
    } else {
      store.change(() => {
        store.closedChats.delete(roomId);
        store.roomChats.delete(roomId);
      });
      await removeFiles(context, chat.closed?.files ?? []);
    }
    // Hundreds of rooms at once would hold up the running matches.
    await nextTurn();
  }
  return { deletedRoomCount: roomIds.length, deletedMessageCount };
}
