import type { Query, QueryClient } from '@tanstack/react-query';
import type { MessagesSeenMessage, PresenceMessage } from '#rules/channel/social.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { DirectChatThread, DirectMessage, FriendRecord } from '#rules/records/social.ts';
import type { UserRole } from '#rules/records/user.ts';
import { isStaffRole } from '#rules/sharedRules.ts';

/** The user whose cached lists are changed by socket messages. */
interface Viewer {
  id: UserId;
  role: UserRole;
}

type ThreadView = 'direct' | 'support';

const threadViews: ThreadView[] = ['direct', 'support'];

const threadKey = (friendId: UserId, view: ThreadView) => ['direct-chat', friendId, view];

/** Changes a conversation in the cache, if it is there. */
function patchThread(
  cache: QueryClient,
  friendId: UserId,
  view: ThreadView,
  patch: (thread: DirectChatThread) => DirectChatThread,
) {
  cache.setQueryData<DirectChatThread>(threadKey(friendId, view), (thread) => thread && patch(thread));
}

export function patchPresence(cache: QueryClient, { userId, isOnline, lastSeenAt }: PresenceMessage) {
  cache.setQueryData<FriendRecord[]>(['friends'], (friends) => {
    if (!friends?.some(({ id }) => id === userId)) return friends;
    return friends.map((friend) => (friend.id === userId ? { ...friend, isOnline, lastSeenAt } : friend));
  });
  for (const view of threadViews) {
    patchThread(cache, userId, view, (thread) => {
      const { friend } = thread;
      if (friend.isOnline === isOnline && friend.lastSeenAt === lastSeenAt) return thread;
      return { ...thread, friend: { ...friend, isOnline, lastSeenAt } };
    });
  }
}

/**
 * Loads conversations a second time whose first answer is still on its way: it may be older than what has just happened,
 * and there is nothing in the cache yet that could be changed.
 */
export async function reloadOpeningThreads(cache: QueryClient) {
  const queryKey = ['direct-chat'];
  const isOpening = ({ state }: Query) => state.data === undefined && state.fetchStatus === 'fetching';
  const opening = cache.getQueryCache().findAll({ queryKey, predicate: isOpening });
  if (opening.length === 0) return;
  // Waits for the running requests.
  await cache.invalidateQueries({ queryKey, predicate: (query) => opening.includes(query) });
  await cache.invalidateQueries({ queryKey, predicate: (query) => opening.includes(query) });
}

export function addDirectMessage(cache: QueryClient, viewer: Viewer, message: DirectMessage) {
  const append = (partnerId: UserId) => {
    for (const view of threadViews) {
      patchThread(cache, partnerId, view, (thread) => {
        if (thread.messages.some(({ id }) => id === message.id)) return thread;
        return { ...thread, messages: [...thread.messages, message] };
      });
    }
  };
  void reloadOpeningThreads(cache);
  const { senderId, receiverId } = message;
  if (senderId === viewer.id) append(receiverId);
  else if (receiverId === viewer.id) append(senderId);
  else if (isStaffRole(viewer.role)) {
    append(senderId);
    append(receiverId);
    cache.invalidateQueries({ queryKey: ['support-inbox'] });
  }
  cache.invalidateQueries({ queryKey: ['friends'] });
}

export function markMessagesSeen(
  cache: QueryClient,
  viewer: Viewer,
  { friendId, seenAt }: MessagesSeenMessage,
) {
  const seenTime = Date.parse(seenAt);
  const becomesSeen = (message: DirectMessage) =>
    message.senderId === viewer.id &&
    message.receiverId === friendId &&
    !message.isSeen &&
    Date.parse(message.createdAt) <= seenTime;
  for (const view of threadViews) {
    patchThread(cache, friendId, view, (thread) => {
      if (!thread.messages.some(becomesSeen)) return thread;
      const messages = thread.messages.map((message) =>
        becomesSeen(message) ? { ...message, isSeen: true } : message,
      );
      return { ...thread, messages };
    });
  }
  cache.invalidateQueries({ queryKey: ['friends'] });
}

function changeMessages(
  cache: QueryClient,
  viewer: Viewer,
  { senderId, receiverId }: DirectMessage,
  change: (messages: DirectMessage[]) => DirectMessage[],
) {
  const changeThread = (partnerId: UserId, view: ThreadView) =>
    patchThread(cache, partnerId, view, (thread) => ({ ...thread, messages: change(thread.messages) }));
  if (senderId === viewer.id) changeThread(receiverId, 'direct');
  else if (receiverId === viewer.id) changeThread(senderId, 'direct');
  if (isStaffRole(viewer.role)) {
    changeThread(senderId, 'support');
    changeThread(receiverId, 'support');
    cache.invalidateQueries({ queryKey: ['support-inbox'] });
  }
  cache.invalidateQueries({ queryKey: ['friends'] });
}

export const replaceDirectMessage = (cache: QueryClient, viewer: Viewer, changed: DirectMessage) =>
  changeMessages(cache, viewer, changed, (messages) =>
    messages.map((message) => (message.id === changed.id ? changed : message)),
  );

export const removeDirectMessage = (cache: QueryClient, viewer: Viewer, removed: DirectMessage) =>
  changeMessages(cache, viewer, removed, (messages) => messages.filter(({ id }) => id !== removed.id));
