import { useQuery } from '@tanstack/react-query';
import { getFriends, getNotifications } from '#core/rest/friends.ts';

/** Number of unread messages and pending friend requests. */
export function useChatBadge(token: string | null): number {
  const enabled = token !== null;
  const friends = useQuery({ queryKey: ['friends'], queryFn: () => getFriends(token ?? ''), enabled });
  const notifications = useQuery({
    queryKey: ['notifications'],
    queryFn: () => getNotifications(token ?? ''),
    enabled,
  });
  if (!enabled) return 0;
  const unread = friends.data?.reduce((sum, friend) => sum + friend.unreadCount, 0) ?? 0;
  const requests = notifications.data?.filter((entry) => entry.friendRequest?.status === 'pending') ?? [];
  return unread + requests.length;
}
