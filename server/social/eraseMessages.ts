import { setImmediate as nextTurn } from 'node:timers/promises';
import type { ServerContext } from '../context.ts';
import { uploadsIn } from '../files/origin.ts';
import type { StoredDirectMessage, StoredRoomMessage } from '../store/social.ts';
import { deleteMessages, messagesAtOnce } from './directMessages.ts';

/** Removes the uploads that no message names any more. */
export async function removeFiles({ store, uploads }: ServerContext, files: readonly string[]) {
  const { directMessages, roomChats, roomMessages } = store;
  for (const file of new Set(files)) {
    const isForwarded = [directMessages, roomMessages, roomChats].some(
      (place) => place.count('file', file) > 0,
    );
    const upload = uploads.find(file);
    if (upload?.purpose === 'chat' && !isForwarded) await uploads.remove(upload);
  }
}

const removeFilesOf = (context: ServerContext, messages: readonly { message: string }[]) =>
  removeFiles(
    context,
    messages.flatMap(({ message }) => uploadsIn(message)),
  );

/** Deletes the messages at once, or throws, and then their files, except those that were forwarded elsewhere. */
export function eraseRoomMessages(
  context: ServerContext,
  messages: readonly StoredRoomMessage[],
): Promise<void> {
  const { store } = context;
  store.change(() => {
    for (const { id } of messages) store.roomMessages.delete(id);
  });
  return removeFilesOf(context, messages);
}

/** The same for messages of one conversation. */
export function eraseDirectMessages(
  context: ServerContext,
  messages: readonly StoredDirectMessage[],
): Promise<void> {
  deleteMessages(context.store, messages);
  return removeFilesOf(context, messages);
}

/** Erases the latest messages of a conversation. Call it until its thread is gone. */
export async function eraseLatest(context: ServerContext, pair: string) {
  await eraseDirectMessages(context, context.store.directMessages.latest('pair', pair, messagesAtOnce));
  await nextTurn();
}
