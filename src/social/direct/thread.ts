import { notifyManager } from '@tanstack/react-query';
import { getChat } from '#core/rest/chat.ts';
import { changeThread, type LoadedThread, readThread } from '#people/chats/cachedThread.ts';
import type { DirectChatThread, DirectMessage } from '#rules/records/social.ts';
import { mergeChatMessages } from '../messages/messageList.ts';
import type { Conversation } from './conversation.ts';

export const chatPageSize = 20;

const byId = (messages: readonly DirectMessage[] = []) =>
  new Map(messages.map((message) => [message.id, message]));

/**
 * Puts the newest page into a conversation. `atRequest` is the conversation as it was when the page was requested: what
 * has been written, changed or deleted since then is newer than the page.
 */
export function mergeNewestPage(
  page: DirectChatThread,
  thread: LoadedThread | undefined,
  atRequest: LoadedThread | undefined,
): LoadedThread {
  const completeUntil = page.messages.at(-1)?.createdAt ?? '';
  if (!thread) return { ...page, completeUntil };
  const start = page.messages[0]?.createdAt ?? '';
  // Otherwise messages between the two may be missing, which paging back from the oldest would never load.
  const isConnected = page.hasMore && start <= thread.completeUntil;
  const older = isConnected ? thread.messages.filter(({ createdAt }) => createdAt < start) : [];

  const [then, now, paged] = [atRequest?.messages, thread.messages, page.messages].map(byId);
  const current = page.messages.flatMap((message) => {
    const was = then?.get(message.id);
    const is = now?.get(message.id);
    if (was && !is) return [];
    return is && was && is !== was ? [is] : [message];
  });
  const arrived = thread.messages.filter(
    ({ createdAt, id }) => createdAt > start && !then?.has(id) && !paged?.has(id),
  );
  return {
    friend: page.friend,
    messages: [...older, ...mergeChatMessages(current, arrived)],
    hasMore: older.length > 0 ? thread.hasMore : page.hasMore,
    completeUntil,
  };
}

const requestPage = ({ asSupport, friendId, token }: Conversation, before?: string) =>
  getChat(token, friendId, { limit: chatPageSize, asSupport, before });

/** Later than any message. Only reading without a time marks messages as seen. */
const endOfTime = '9999-12-31T23:59:59.999Z';

export async function loadNewestPage(conversation: Conversation): Promise<LoadedThread> {
  const atRequest = readThread(conversation.cache, conversation);
  // A hidden page shows nothing to anybody; on return the conversation is loaded again.
  const page = await requestPage(conversation, document.hidden ? endOfTime : undefined);
  return mergeNewestPage(page, readThread(conversation.cache, conversation), atRequest);
}

/** Loads the page before the oldest message. A failure is silent: the next scroll tries again. */
export async function loadOlderPage(conversation: Conversation) {
  const { store } = conversation;
  const thread = readThread(conversation.cache, conversation);
  const oldest = thread?.messages[0];
  if (!thread?.hasMore || !oldest || store.getState().isLoadingOlder) return;
  store.setState({ isLoadingOlder: true });
  const end = () => store.setState({ isLoadingOlder: false });
  try {
    const page = await requestPage(conversation, oldest.createdAt);
    // Both in one frame: without the line about loading, the list would be shorter for a moment.
    notifyManager.batch(() => {
      changeThread(conversation.cache, conversation, (current) => {
        // The conversation was replaced meanwhile, and this page no longer adjoins it.
        if (current.messages[0]?.id !== oldest.id) return current;
        return {
          ...current,
          friend: page.friend,
          messages: mergeChatMessages(page.messages, current.messages),
          hasMore: page.hasMore,
        };
      });
      notifyManager.schedule(end);
    });
  } catch {
    end();
  }
}
