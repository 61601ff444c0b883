import { uploadsIn } from '../files/origin.ts';
import type { Store } from '../store.ts';

/** Moves the chat of a deleted room out of the memory; staff can still read it, unless it is empty. */
export function archiveChat(store: Store, roomId: string) {
  const chat = store.roomChats.get(roomId);
  if (!chat) return;
  const messages = store.roomMessages.find('room', roomId);
  store.change(() => {
    const all = [...(store.closedChats.get(roomId)?.messages ?? []), ...messages];
    if (all.length === 0) return store.roomChats.delete(roomId);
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

/** For data from before all chats of deleted rooms were archived. */
export function archiveClosedChats(store: Store) {
  const open = store.roomChats.find('list', 'open').filter(({ id }) => !store.rooms.get(id));
  if (open.length === 0) return;
  // One transaction, as each takes about a millisecond.
  store.change(() => {
    for (const { id } of open) archiveChat(store, id);
  });
}
