import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import {
  getFriends,
  getFriendsRequestsSent,
  getFriendsSupport,
  getNotifications,
} from '#core/rest/friends.ts';
import { sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';

/** Friends and friend requests; polled, because socket messages can be lost with the connection. */
export function useFriendLists() {
  const token = useStore(sessionStore, (session) => session.token);
  const isPaused = useAppPaused();
  const polled = { enabled: token !== null && !isPaused, refetchInterval: 30_000 };
  const session = token ?? '';
  return {
    friends: useQuery({ queryKey: ['friends'], queryFn: () => getFriends(session), ...polled }),
    support: useQuery({
      queryKey: ['support-contact'],
      queryFn: () => getFriendsSupport(session),
      ...polled,
    }),
    notifications: useQuery({
      queryKey: ['notifications'],
      queryFn: () => getNotifications(session),
      ...polled,
    }),
    sentRequests: useQuery({
      queryKey: ['sentFriendRequests'],
      queryFn: () => getFriendsRequestsSent(session),
      ...polled,
    }),
  };
}
