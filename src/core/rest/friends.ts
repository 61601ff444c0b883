import type {
  ContactMatch,
  FriendRecord,
  FriendRequestTarget,
  NotificationRecord,
  SentFriendRequest,
} from '#runtime/rules/records/social.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const getFriends = (token: string) => callApi<FriendRecord[]>('GET', '/friends', { token });

export const getFriendsSupport = (token: string) =>
  callApi<{ isFriend: boolean }>('GET', '/friends/support', { token });

export const postFriendsSupport = (token: string) => callApi<object>('POST', '/friends/support', { token });

export const deleteFriend = (token: string, friendId: string) =>
  callApi<object>('DELETE', apiPath`/friends/${friendId}`, { token });

export const postFriendsRequests = (token: string, target: FriendRequestTarget) =>
  callApi<object>('POST', '/friends/requests', { token, body: target });

export const postFriendsRequestAccept = (requestId: string, token: string) =>
  callApi<object>('POST', apiPath`/friends/requests/${requestId}/accept`, { token });

export const postFriendsRequestReject = (requestId: string, token: string) =>
  callApi<object>('POST', apiPath`/friends/requests/${requestId}/reject`, { token });

export const getFriendsRequestsSent = (token: string) =>
  callApi<SentFriendRequest[]>('GET', '/friends/requests/sent', { token });

export const deleteFriendsRequest = (requestId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/friends/requests/${requestId}`, { token });

export const postFriendsContactsMatch = (token: string, phones: string[], signal?: AbortSignal) =>
  callApi<ContactMatch[]>('POST', '/friends/contacts/match', { token, body: { phones }, signal });

export const getNotifications = (token: string) =>
  callApi<NotificationRecord[]>('GET', '/notifications', { token });
