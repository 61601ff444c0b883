/*
 * Binds the friends and notifications routes to `callApi`, which signs each call with the session
 * token, resolves to the parsed answer and rejects with an `ApiError` on an error status.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { FriendRequestTarget } from '#rules/records/social.ts';
import { callApi } from './client.ts';

export const getFriends = (token: string) => callApi('GET', '/friends', { token });

export const getFriendsSupport = (token: string) => callApi('GET', '/friends/support', { token });

export const postFriendsSupport = (token: string) => callApi('POST', '/friends/support', { token });

/**
 * A DELETE whose connection dies is not sent again, so an `ApiError` with status 0 leaves open
 * whether the friend was removed.
 */
export const deleteFriend = (token: string, friendId: UserId) =>
  callApi('DELETE', '/friends/:friendId', { token, params: { friendId } });

export const postFriendsRequests = (token: string, target: FriendRequestTarget) =>
  callApi('POST', '/friends/requests', { token, body: target });

/**
 * Takes the id before the token, unlike `deleteFriend`; both are plain strings, so the compiler
 * does not notice a swap.
 */
export const postFriendsRequestAccept = (requestId: string, token: string) =>
  callApi('POST', '/friends/requests/:requestId/accept', { token, params: { requestId } });

export const postFriendsRequestReject = (requestId: string, token: string) =>
  callApi('POST', '/friends/requests/:requestId/reject', { token, params: { requestId } });

export const getFriendsRequestsSent = (token: string) => callApi('GET', '/friends/requests/sent', { token });

export const deleteFriendsRequest = (requestId: string, token: string) =>
  callApi('DELETE', '/friends/requests/:requestId', { token, params: { requestId } });

export const postFriendsContactsMatch = (token: string, phones: string[], signal?: AbortSignal) =>
  callApi('POST', '/friends/contacts/match', { token, body: { phones }, signal });

export const getNotifications = (token: string) => callApi('GET', '/notifications', { token });
