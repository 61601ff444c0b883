/*
 * Lists the chats of rooms for staff, reads one of them by pages and clears them. A chat of an
 * existing room is measured from the messages in memory, that of a deleted room from figures
 * stored with it. One generator finds the latest chats both for the list and for clearing the
 * small ones, so the two work within the same limit. It gives null between pieces of work, which
 * its users pass on or skip.
 */
import { setImmediate as nextTurn } from 'node:timers/promises';
import type {
  BulkDeleteResult,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
} from '#rules/records/staffRooms.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { forEachInSteps } from '../inSteps.ts';
import { roomStatus } from '../rooms/records.ts';
import { tellMembers } from '../rooms/tell.ts';
import { eraseRoomMessages, removeFiles } from '../social/eraseMessages.ts';
import { pageBefore } from '../social/messagePages.ts';
import type { RoomChat } from '../store/social.ts';
import type { Store } from '../store.ts';
import { type Rows, writeRow } from './polledList.ts';

/** Staff see and clear the latest chats only. */
const mostChats = 5000;

interface FoundChat {
  chat: RoomChat;
  messageCount: number;
  lastMessageAt: string | null;
}

/** The messages of existing rooms are in memory. */
function measureChat({ roomMessages }: Store, chat: RoomChat): FoundChat {
  const { closed, id } = chat;
  // Its count and time were stored with it, so the messages need not be read.
  if (closed) return { chat, ...closed };
  const lastMessageAt = roomMessages.last('room', id)?.createdAt ?? null;
  return { chat, messageCount: roomMessages.count('room', id), lastMessageAt };
}

/** Chats of existing and deleted rooms, the latest message first; null where the server may turn to other work. */
function* findLatestChats(store: Store): Iterable<FoundChat | null> {
  const { roomChats, rooms } = store;
  const found = new Map<string, FoundChat>();
  for (const chat of roomChats.fromLatest('list', 'open')) {
    // One that was closed during a pause follows below.
    if (rooms.get(chat.id)) found.set(chat.id, measureChat(store, chat));
    yield null;
  }
  let left = mostChats;
  for (const chat of roomChats.fromLatest('list', 'closed')) {
    // A chat measured while open may have been closed during a pause. It keeps its first measure
    // and is not listed twice.
    if (!found.has(chat.id)) found.set(chat.id, measureChat(store, chat));
    yield null;
    left -= 1;
    if (left === 0) break;
  }
  const timeOf = ({ lastMessageAt }: FoundChat) => lastMessageAt ?? '';
  const sorted = [...found.values()].sort((a, b) => (timeOf(a) < timeOf(b) ? 1 : -1));
  // The limit holds for both kinds together: with 200 open and 5000 closed chats, 5200 are sorted
  // and the 200 oldest left out.
  yield* sorted.slice(0, mostChats);
}

function summarise(
  { games, rooms }: Store,
  { chat, lastMessageAt, messageCount }: FoundChat,
): RoomChatSummary {
  const { gameId, id, maxPlayers, name } = chat;
  // While the room exists, its present name, status and members count. Afterwards the name kept in
  // the chat is used and the status is finished.
  const room = rooms.get(id);
  return {
    id,
    name: room?.name ?? name,
    gameName: games.get(gameId)?.name ?? '',
    status: room ? roomStatus(room) : 'finished',
    messageCount,
    roomDeleted: !room,
    currentPlayerCount: room?.members.length ?? 0,
    maxPlayers,
    lastMessageAt,
  };
}

export function* writeRoomChatRows({ store }: ServerContext): Rows {
  for (const found of findLatestChats(store)) yield found && writeRow(summarise(store, found));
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
      // The picture is the account's present one, while the name comes from the message itself. It
      // is null when the account is gone.
      const avatarUrl = store.users.get(userUuid)?.avatarUrl ?? null;
      return { id, userUuid, userId, name, avatarUrl, message, createdAt };
    }),
  };
}

/** Deletes the messages of these rooms, also on the screens of their members. */
export async function clearRoomChats(context: ServerContext, roomIds: string[]): Promise<BulkDeleteResult> {
  const { store } = context;
  let deletedRoomCount = 0;
  let deletedMessageCount = 0;
  for (const roomId of roomIds) {
    const chat = store.roomChats.get(roomId);
    // Somebody else may have cleared it meanwhile.
    if (!chat) continue;
    deletedRoomCount += 1;
    deletedMessageCount += measureChat(store, chat).messageCount;
    const room = store.rooms.get(roomId);
    if (room) {
      // The members are told once the erasing has been started, without waiting for its end; the
      // next room does wait for it.
      const erasing = eraseRoomMessages(context, store.roomMessages.find('room', roomId));
      tellMembers(context, room, socketEvents.chatCleared, { roomId });
      await erasing;
    } else {
      store.change(() => {
        store.closedChats.delete(roomId);
        store.roomChats.delete(roomId);
      });
      // The chat is still held here after its record is deleted, so the list of its files is at
      // hand.
      await removeFiles(context, chat.closed?.files ?? []);
    }
    // Hundreds of rooms at once would hold up the running matches.
    await nextTurn();
  }
  return { deletedRoomCount, deletedMessageCount };
}

/** Clears the chats with fewer messages, out of those that staff see. */
export async function clearSmallChats(context: ServerContext, messageThreshold: number) {
  const small: string[] = [];
  await forEachInSteps(findLatestChats(context.store), (found) => {
    // With a threshold of 3, chats of 1 or 2 messages are taken; empty ones are left alone. The
    // ids are gathered first, so this function deletes nothing while the generator is still
    // walking the chats.
    if (found && found.messageCount > 0 && found.messageCount < messageThreshold) small.push(found.chat.id);
  });
  return clearRoomChats(context, small);
}
