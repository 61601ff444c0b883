/*
 * Adds the friends' unread counts to the number of notifications with a pending friend request.
 * With 2 and 3 unread messages and one request it returns 6.
 */
import { useQuery } from '@tanstack/react-query';
import { getFriends, getNotifications } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';

/** Number of unread messages and pending friend requests. */
export function useChatBadge(): number {
  const enabled = useIsSignedIn();
  const friends = useQuery({ queryKey: ['friends'], queryFn: () => getFriends(readSessionToken()), enabled });
  const notifications = useQuery({
    queryKey: ['notifications'],
    queryFn: () => getNotifications(readSessionToken()),
    enabled,
  });
  // Disabled queries can still hold cached data, which must not count once the user is signed out.
  if (!enabled) return 0;
  const unread = friends.data?.reduce((sum, friend) => sum + friend.unreadCount, 0) ?? 0;
  const requests = notifications.data?.filter((entry) => entry.friendRequest?.status === 'pending') ?? [];
  return unread + requests.length;
}
