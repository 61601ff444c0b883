import { setImmediate as nextTurn } from 'node:timers/promises';
import type { UserId } from '#rules/records/ids.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { pairKey, type StoredDirectMessage, type Thread, unseenKey } from '../store/social.ts';
import type { Store } from '../store.ts';
import { pageBefore } from './messagePages.ts';
import { welcomeMessage } from './support.ts';

/** Changed or deleted at once; more would hold up the running matches. */
export const messagesAtOnce = 20;

function supportStateOf({ directMessages, users }: Store, id: string, last: StoredDirectMessage) {
  const supportId = users.first('handle', supportUserId)?.id;
  if (supportId !== last.senderId && supportId !== last.receiverId) return null;
  const isWelcome = last.message === welcomeMessage && directMessages.latest('pair', id, 2).length === 1;
  return isWelcome ? 'welcomed' : 'written';
}

function write(store: Store, messages: readonly StoredDirectMessage[], isDeletion: boolean) {
  const [first] = messages;
  if (!first) return;
  const { directMessages, threads } = store;
  const id = pairKey(first.senderId, first.receiverId);
  store.change(() => {
    const thread = threads.get(id);
    const userIds: Thread['userIds'] = thread?.userIds ?? [first.senderId, first.receiverId];
    const unseen: Thread['unseen'] = thread ? [...thread.unseen] : [0, 0];
    let unmoderatedCount = thread?.unmoderatedCount ?? 0;
    const count = ({ adminSeen, isSeen, receiverId }: StoredDirectMessage, step: 1 | -1) => {
      if (!isSeen) unseen[userIds[0] === receiverId ? 0 : 1] += step;
      if (!adminSeen) unmoderatedCount += step;
    };
    for (const message of messages) {
      const old = directMessages.get(message.id);
      if (old) count(old, -1);
      if (isDeletion) directMessages.delete(message.id);
      else count(directMessages.put(message), 1);
    }
    const last = directMessages.last('pair', id);
    if (!last) return threads.delete(id);
    const support = supportStateOf(store, id, last);
    threads.put({ id, userIds, last, unseen, unmoderatedCount, support });
  });
}

/** Adds messages of one conversation, or replaces those with their ids. */
export const putMessages = (store: Store, messages: readonly StoredDirectMessage[]) =>
  write(store, messages, false);

/** Deletes messages of one conversation. */
export const deleteMessages = (store: Store, messages: readonly StoredDirectMessage[]) =>
  write(store, messages, true);

/** The last messages before `cursor`, in milliseconds since the epoch. */
export const readPage = ({ directMessages }: Store, pair: string, limit: number, cursor: number) =>
  // One more than asked for tells whether there are older ones.
  pageBefore(directMessages.latest('pair', pair, limit + 1, cursor), limit, cursor);

/** Marks all that `authorId` has written to `readerId`. */
export async function markSeen(store: Store, readerId: UserId, authorId: UserId) {
  const key = unseenKey(readerId, authorId);
  for (;;) {
    const unseen = store.directMessages.latest('unseen', key, messagesAtOnce);
    putMessages(
      store,
      unseen.map((message) => ({ ...message, isSeen: true })),
    );
    if (unseen.length < messagesAtOnce) return;
    await nextTurn();
  }
}

/** Marks what two users have written to each other as read by an administrator. */
export async function markModerated(store: Store, pair: string) {
  const { directMessages, threads } = store;
  let before: number | undefined;
  while (threads.get(pair)?.unmoderatedCount) {
    const messages = directMessages.latest('pair', pair, messagesAtOnce, before);
    const [oldest] = messages;
    if (!oldest) return;
    const unmoderated = messages.filter(({ adminSeen }) => !adminSeen);
    putMessages(
      store,
      unmoderated.map((message) => ({ ...message, adminSeen: true })),
    );
    before = Date.parse(oldest.createdAt);
    await nextTurn();
  }
}
