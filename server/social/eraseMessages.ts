import type { ServerContext } from '../context.ts';
import { uploadsIn } from '../files/origin.ts';

/**
 * Deletes messages of one collection at once, and then their files, except those that were forwarded elsewhere. Throws
 * when the messages could not be deleted.
 */
export function eraseMessages(
  context: ServerContext,
  from: 'directMessages' | 'roomMessages',
  messages: readonly { id: string; message: string }[],
): Promise<void> {
  const { store } = context;
  store.change(() => {
    for (const { id } of messages) store[from].delete(id);
  });
  return removeFiles(
    context,
    messages.flatMap(({ message }) => uploadsIn(message)),
  );
}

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
