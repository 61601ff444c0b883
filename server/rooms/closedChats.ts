import { uploadsIn } from '../files/origin.ts';
import type { Store } from '../store.ts';

/** Moves the chat of a deleted room out of the memory; staff can still read it. */
export function archiveChat(store: Store, roomId: string) {
  const messages = store.roomMessages.find('room', roomId);
  const chat = store.roomChats.get(roomId);
  if (!chat || messages.length === 0) return;
  store.change(() => {
    const all = [...(store.closedChats.get(roomId)?.messages ?? []), ...messages];
    store.closedChats.put({ id: roomId, messages: all });
    store.roomChats.put({
      ...chat,
      closed: {
        messageCount: all.length,
        lastMessageAt: all.at(-1)?.createdAt ?? null,
        files: [...new Set(all.flatMap(({ message }) => uploadsIn(message)))],
      },
    });
    for (const { id } of messages) store.roomMessages.delete(id);
  });
}

/** For data from before chats were archived. */
export function archiveClosedChats(store: Store) {
  const roomIds = [...store.roomMessages.groups('room')].map(([roomId]) => roomId);
  // One transaction, as each takes about a millisecond.
  store.change(() => {
    for (const roomId of roomIds) if (!store.rooms.get(roomId)) archiveChat(store, roomId);
  });
}
