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
  if (files.size === 0) return;
  for (const collection of [store.directMessages, store.roomMessages]) {
    for (const { message } of collection.all()) for (const file of uploadsIn(message)) files.delete(file);
  }
  for (const file of files) {
    const upload = uploads.find(file);
    if (upload?.purpose === 'chat') await uploads.remove(upload);
  }
}
