/*
 * Supplies friends, the support contact, notifications and sent requests as four separate queries
 * with common polling rules. Each has its own loading and error state, so a failure of one leaves
 * the others usable.
 */
import { useQuery } from '@tanstack/react-query';
import {
  getFriends,
  getFriendsRequestsSent,
  getFriendsSupport,
  getNotifications,
} from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';

/** Friends and friend requests; polled, because socket messages can be lost with the connection. */
export function useFriendLists() {
  const isSignedIn = useIsSignedIn();
  const isPaused = useAppPaused();
  // Signing out or pausing the app disables the queries and with them the 30-second interval.
  const polled = { enabled: isSignedIn && !isPaused, refetchInterval: 30_000 };
  // Other code invalidates these queries by key, so a key changed here must be changed there as
  // well, or the lists stay old until the next poll.
  return {
    friends: useQuery({ queryKey: ['friends'], queryFn: () => getFriends(readSessionToken()), ...polled }),
    support: useQuery({
      queryKey: ['support-contact'],
      // The token is read at each fetch, so a later poll uses the session of that moment.
      queryFn: () => getFriendsSupport(readSessionToken()),
      ...polled,
    }),
    notifications: useQuery({
      queryKey: ['notifications'],
      queryFn: () => getNotifications(readSessionToken()),
      ...polled,
    }),
    sentRequests: useQuery({
      queryKey: ['sentFriendRequests'],
      queryFn: () => getFriendsRequestsSent(readSessionToken()),
      ...polled,
    }),
  };
}
