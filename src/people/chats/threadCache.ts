/*
 * Brings the cached friends list and conversations in line with socket messages. The exported
 * functions work out which conversations a message touches from its two parties and the viewer,
 * then pass a change to changeThread, which skips conversations that are not cached. Message
 * changes also invalidate the friends list, so that it is fetched again. An added message needs
 * one step more: conversations still waiting for their first answer cannot be changed, so they are
 * requested again.
 */
import type { Query, QueryClient } from '@tanstack/react-query';
import type { MessagesSeenMessage, PresenceMessage } from '#rules/channel/social.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { DirectMessage, FriendRecord } from '#rules/records/social.ts';
import type { UserRole } from '#rules/records/user.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import {
  changeThread,
  type LoadedThread,
  withEditedMessage,
  withMessage,
  withoutMessage,
} from './cachedThread.ts';

/** The user whose cached lists are changed by socket messages. */
interface Viewer {
  id: UserId;
  role: UserRole;
}

/** Of a player, as himself and as the support account. */
const threadsWith = (friendId: UserId) => [false, true].map((asSupport) => ({ friendId, asSupport }));

export function patchPresence(cache: QueryClient, { userId, isOnline, lastSeenAt }: PresenceMessage) {
  cache.setQueryData<FriendRecord[]>(['friends'], (friends) => {
    // Returning the same value, a missing list included, avoids a new array when the user is not
    // in it.
    if (!friends?.some(({ id }) => id === userId)) return friends;
    return friends.map((friend) => (friend.id === userId ? { ...friend, isOnline, lastSeenAt } : friend));
  });
  for (const place of threadsWith(userId)) {
    changeThread(cache, place, (thread) => {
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
  // A conversation that has data is left out even while it is refetching, because changes can be
  // applied to it directly.
  const isOpening = ({ state }: Query) => state.data === undefined && state.fetchStatus === 'fetching';
  // The queries are collected once, up front: after the first wait they have data and would no
  // longer match isOpening.
  const opening = cache.getQueryCache().findAll({ queryKey, predicate: isOpening });
  if (opening.length === 0) return;
  // Waits for the running requests.
  await cache.invalidateQueries({ queryKey, predicate: (query) => opening.includes(query) });
  // The first call only joined the requests already running, as there was no data to replace. Now
  // that they have ended, this one starts a new request, whose answer includes what happened
  // meanwhile.
  await cache.invalidateQueries({ queryKey, predicate: (query) => opening.includes(query) });
}

export function addDirectMessage(cache: QueryClient, viewer: Viewer, message: DirectMessage) {
  const append = (partnerId: UserId) => {
    for (const place of threadsWith(partnerId)) changeThread(cache, place, withMessage(message));
  };
  // Not awaited, so cached conversations get the message at once instead of after two requests.
  void reloadOpeningThreads(cache);
  const { senderId, receiverId } = message;
  if (senderId === viewer.id) append(receiverId);
  else if (receiverId === viewer.id) append(senderId);
  else if (isStaffRole(viewer.role)) {
    append(senderId);
    append(receiverId);
    cache.invalidateQueries({ queryKey: ['support-inbox'] });
  }
  // useChatBadge sums unreadCount from this list, so fetching it again also updates the badge.
  cache.invalidateQueries({ queryKey: ['friends'] });
}

export function markMessagesSeen(
  cache: QueryClient,
  viewer: Viewer,
  { friendId, seenAt }: MessagesSeenMessage,
) {
  const seenTime = Date.parse(seenAt);
  // The limit is inclusive: a message created exactly at seenAt counts as seen.
  const becomesSeen = (message: DirectMessage) =>
    message.senderId === viewer.id &&
    message.receiverId === friendId &&
    !message.isSeen &&
    Date.parse(message.createdAt) <= seenTime;
  for (const place of threadsWith(friendId)) {
    changeThread(cache, place, (thread) => {
      if (!thread.messages.some(becomesSeen)) return thread;
      const messages = thread.messages.map((message) =>
        becomesSeen(message) ? { ...message, isSeen: true } : message,
      );
      return { ...thread, messages };
    });
  }
  cache.invalidateQueries({ queryKey: ['friends'] });
}

/**
 * Picks the copies to change by role. For a message from Ali to Sara, Ali's own cache changes the
 * direct conversation with Sara, while a staff member outside it changes the support conversations
 * of both.
 */
function changeThreads(
  cache: QueryClient,
  viewer: Viewer,
  { senderId, receiverId }: DirectMessage,
  change: (thread: LoadedThread) => LoadedThread,
) {
  const changeWith = (friendId: UserId, asSupport: boolean) =>
    changeThread(cache, { friendId, asSupport }, change);
  if (senderId === viewer.id) changeWith(receiverId, false);
  else if (receiverId === viewer.id) changeWith(senderId, false);
  // A separate condition rather than an else: staff who are a party themselves have a direct copy
  // as well as the support copies.
  if (isStaffRole(viewer.role)) {
    changeWith(senderId, true);
    changeWith(receiverId, true);
    cache.invalidateQueries({ queryKey: ['support-inbox'] });
  }
  cache.invalidateQueries({ queryKey: ['friends'] });
}

export const replaceDirectMessage = (cache: QueryClient, viewer: Viewer, changed: DirectMessage) =>
  changeThreads(cache, viewer, changed, withEditedMessage(changed));

export const removeDirectMessage = (cache: QueryClient, viewer: Viewer, removed: DirectMessage) =>
  changeThreads(cache, viewer, removed, withoutMessage(removed.id));
