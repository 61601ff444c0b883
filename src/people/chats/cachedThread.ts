import type { QueryClient } from '@tanstack/react-query';
import type { UserId } from '#rules/records/ids.ts';
import type { DirectChatThread, DirectMessage } from '#rules/records/social.ts';

/** A conversation in the cache: all loaded pages, and what arrived since. */
export interface LoadedThread extends DirectChatThread {
  /**
   * Time of the newest message that a page of the server contained. Up to it the messages are complete; after it some
   * may be missing, if the phone was without a connection.
   */
  completeUntil: string;
}

export interface ThreadPlace {
  /** The other user. */
  friendId: UserId;
  /** The support account's conversation with him, which staff read and write. */
  asSupport: boolean;
}

export const threadKeyOf = ({ asSupport, friendId }: ThreadPlace) =>
  ['direct-chat', friendId, asSupport ? 'support' : 'direct'] as const;

export const readThread = (cache: QueryClient, place: ThreadPlace) =>
  cache.getQueryData<LoadedThread>(threadKeyOf(place));

type ThreadChange = (thread: LoadedThread) => LoadedThread;

/** Changes a conversation in the cache, if it is there. */
export function changeThread(cache: QueryClient, place: ThreadPlace, change: ThreadChange) {
  cache.setQueryData<LoadedThread>(threadKeyOf(place), (thread) => thread && change(thread));
}

/** The sender's phone gets a message twice: as the answer to its request and from the socket. */
export const withMessage =
  (message: DirectMessage): ThreadChange =>
  (thread) =>
    thread.messages.some(({ id }) => id === message.id)
      ? thread
      : { ...thread, messages: [...thread.messages, message] };

export const withEditedMessage =
  (edited: DirectMessage): ThreadChange =>
  (thread) => ({
    ...thread,
    messages: thread.messages.map((message) => (message.id === edited.id ? edited : message)),
  });

export const withoutMessage =
  (removedId: string): ThreadChange =>
  (thread) => ({ ...thread, messages: thread.messages.filter(({ id }) => id !== removedId) });
