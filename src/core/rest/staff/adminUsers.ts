/*
 * Gives staff access to users: the list, their items, friends, bans, VIP state and subscriptions,
 * and the payments. The user list is loaded by ETag, the rest through `callApi`. Reads of items
 * and friends take a signal, so a view that closes can cancel them.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserPatch } from '#rules/records/staffPeople.ts';
import { callApi } from '../client.ts';
import { getListWithEtag } from '../listVersion.ts';

/**
 * A result with `notModified` has no items; it means that the list belonging to `etag` is still
 * current, not that there are no users.
 */
export const getAdminUsers = (token: string, etag: string | null) =>
  getListWithEtag('/admin/users', token, etag);

export const getAdminUserItems = (userId: UserId, token: string, signal?: AbortSignal) =>
  callApi('GET', '/admin/users/:userId/items', { token, params: { userId }, signal });

/**
 * `itemId` and `token` are both plain strings, so swapping them compiles and would put the token
 * into the URL.
 */
export const deleteAdminUserItem = (userId: UserId, itemId: string, token: string) =>
  callApi('DELETE', '/admin/users/:userId/items/:itemId', { token, params: { userId, itemId } });

export const getAdminUserFriends = (userId: UserId, token: string, signal?: AbortSignal) =>
  callApi('GET', '/admin/users/:userId/friends', { token, params: { userId }, signal });

/** Accepts the request on the receiver's behalf. */
export const postAdminUserFriendRequestAccept = (userId: UserId, requestId: string, token: string) =>
  callApi('POST', '/admin/users/:userId/friends/requests/:requestId/accept', {
    token,
    params: { userId, requestId },
  });

export const deleteAdminUser = (userId: UserId, token: string) =>
  callApi('DELETE', '/admin/users/:userId', { token, params: { userId } });

/**
 * One call both bans and lifts the ban, depending on the flag; it sends the wanted state and does
 * not toggle.
 */
export const patchAdminUserBotBan = (userId: UserId, botBanned: boolean, token: string) =>
  callApi('PATCH', '/admin/users/:userId/bot-ban', { token, params: { userId }, body: { botBanned } });

/** Returns the changed record of the user or bot. */
export const patchAdminUserSuperVip = (userId: UserId, superVip: boolean, token: string) =>
  callApi('PATCH', '/admin/users/:userId/super-vip', { token, params: { userId }, body: { superVip } });

export const getAdminUserSubscription = (userId: UserId, token: string) =>
  callApi('GET', '/admin/users/:userId/subscription', { token, params: { userId } });

/** Adds days to a running subscription. */
export const postAdminUserSubscription = (userId: UserId, token: string, days = 30) =>
  callApi('POST', '/admin/users/:userId/subscription', { token, params: { userId }, body: { days } });

/**
 * Unlike the calls for a single flag, this takes a patch object, which comes before the token.
 */
export const patchAdminUser = (userId: UserId, body: AdminUserPatch, token: string) =>
  callApi('PATCH', '/admin/users/:userId', { token, params: { userId }, body });

export const getAdminPayments = (token: string) => callApi('GET', '/admin/payments', { token });
