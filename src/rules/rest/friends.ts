/*
 * Types the REST calls for the friend list, friend requests, contact matching and notifications.
 * Each entry ties a path and HTTP method to its body and answer; Routes merges them, so renaming a
 * path here also changes the Path union in routes.ts.
 */
import type {
  ContactMatch,
  FriendRecord,
  FriendRequestTarget,
  NotificationRecord,
  SentFriendRequest,
} from '../records/social.ts';

export interface FriendRoutes {
  '/friends': { GET: { answer: FriendRecord[] } };
  '/friends/support': { GET: { answer: { isFriend: boolean } }; POST: { answer: object } };
  '/friends/:friendId': { DELETE: { answer: object } };
  '/friends/requests': { POST: { body: FriendRequestTarget; answer: object } };
  '/friends/requests/sent': { GET: { answer: SentFriendRequest[] } };
  '/friends/requests/:requestId': { DELETE: { answer: object } };
  '/friends/requests/:requestId/accept': { POST: { answer: object } };
  '/friends/requests/:requestId/reject': { POST: { answer: object } };
  '/friends/contacts/match': { POST: { body: { phones: string[] }; answer: ContactMatch[] } };
  '/notifications': { GET: { answer: NotificationRecord[] } };
}
