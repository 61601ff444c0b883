import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useAppPaused } from '#core/useAppPaused.ts';
import { threadKeyOf } from '#people/chats/cachedThread.ts';
import type { DirectMessage, FriendRecord } from '#rules/records/social.ts';
import { type Conversation, isOwnMessage } from './conversation.ts';
import { dropArrivedText } from './sendMessages.ts';
import { loadNewestPage } from './thread.ts';

const pollMs = 30_000;

/** The conversation as cached; socket messages change it there. */
export function useThread(conversation: Conversation) {
  const isPaused = useAppPaused();
  const query = useQuery({
    // A paused app sends no requests, which would look like a failure.
    enabled: !isPaused,
    queryKey: threadKeyOf(conversation),
    queryFn: () => loadNewestPage(conversation),
    refetchInterval: pollMs,
    staleTime: 0,
    gcTime: 0,
    // It compares messages by their position, which every older page changes.
    structuralSharing: false,
  });
  const { data: thread, refetch } = query;
  useReadMark(conversation, thread?.messages, refetch);
  useEffect(() => {
    if (thread) dropArrivedText(conversation, thread.messages);
  }, [conversation, thread]);
  return query;
}

/** Keeps the friends list in step, and tells the server what was read as soon as it arrives. */
function useReadMark(
  conversation: Conversation,
  messages: readonly DirectMessage[] | undefined,
  refetch: () => Promise<unknown>,
) {
  const { asSupport, cache, friendId } = conversation;
  useEffect(() => {
    // The friends list shows the user's own conversations, not those of the support account.
    if (!messages || asSupport) return;
    const lastMessage = messages.at(-1);
    cache.setQueryData<FriendRecord[]>(['friends'], (friends) =>
      friends?.map((friend) =>
        friend.id === friendId
          ? { ...friend, unreadCount: 0, lastMessage: lastMessage ?? friend.lastMessage }
          : friend,
      ),
    );
  }, [messages, cache, friendId, asSupport]);

  const newest = messages?.at(-1);
  const unreadId = newest && !newest.isSeen && !isOwnMessage(conversation, newest) ? newest.id : null;
  useEffect(() => {
    // A hidden page has not shown it; on return the conversation is loaded anyway.
    if (!unreadId || document.hidden) return;
    refetch().then(() => cache.invalidateQueries({ queryKey: ['friends'] }));
  }, [unreadId, refetch, cache]);
}
