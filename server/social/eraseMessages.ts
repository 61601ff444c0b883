import type { ServerContext } from '../context.ts';
import { uploadsIn } from '../files/origin.ts';

/** Deletes messages of one collection with their files, except those that were forwarded elsewhere. */
export async function eraseMessages(
  { store, uploads }: ServerContext,
  from: 'directMessages' | 'roomMessages',
  messages: readonly { id: string; message: string }[],
) {
  const files = new Set(messages.flatMap(({ message }) => uploadsIn(message)));
  store.change(() => {
    for (const { id } of messages) store[from].delete(id);
  });
  for (const file of files) {
    const isForwarded = store.directMessages.count('file', file) + store.roomMessages.count('file', file) > 0;
    const upload = uploads.find(file);
    if (upload?.purpose === 'chat' && !isForwarded) await uploads.remove(upload);
  }
}
