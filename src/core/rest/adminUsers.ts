/*
 * Wraps the staff endpoints about users: their items, friends, presence, subscription,
 * restrictions, reports and payments. The user list is versioned through `getListWithEtag`;
 * everything else is a single `callApi` request. Several reads take an AbortSignal, so that a view
 * can drop them when it moves on to another user. The functions don't agree on the order of id and
 * token, which are both strings, so check the signature before each use.
 */
import type {
  AdminSubscriptionStatus,
  AdminUserFriends,
  AdminUserItem,
  AdminUserPatch,
  AdminUserRecord,
  BotRecord,
  PaymentRecord,
  PresenceDayPage,
  PresencePeaksReport,
  ReportRecord,
  RestrictionRequest,
  RestrictionScope,
  RestrictionStatus,
} from '#runtime/rules/records/staffPeople.ts';
import { callApi } from './client.ts';
import { getListWithEtag } from './listVersion.ts';
import { apiPath, withQuery } from './path.ts';

/**
 * Null asks for the full list. With a version that is still current the answer has `notModified`
 * set and no items, so the caller goes on using its own copy.
 */
export const getAdminUsers = (token: string, etag: string | null) =>
  getListWithEtag<AdminUserRecord>('/admin/users', token, etag);

export const getAdminUserItems = (userId: string, token: string, signal?: AbortSignal) =>
  callApi<AdminUserItem[]>('GET', apiPath`/admin/users/${userId}/items`, { token, signal });

/**
 * Three strings that the compiler can't tell apart: user, item, token.
 */
export const deleteAdminUserItem = (userId: string, itemId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/admin/users/${userId}/items/${itemId}`, { token });

export const getAdminUserFriends = (userId: string, token: string, signal?: AbortSignal) =>
  callApi<AdminUserFriends>('GET', apiPath`/admin/users/${userId}/friends`, { token, signal });

/** Accepts in the receiver's place. */
export const postAdminUserFriendRequestAccept = (userId: string, requestId: string, token: string) =>
  callApi<object>('POST', apiPath`/admin/users/${userId}/friends/requests/${requestId}/accept`, { token });

export const getAdminPresencePeaks = (token: string, signal?: AbortSignal) =>
  callApi<PresencePeaksReport>('GET', '/admin/presence/peaks', { token, signal });

/** The days with records, "YYYY-MM-DD" in Tehran. */
export const getAdminUserPresence = (userId: string, token: string, signal?: AbortSignal) =>
  callApi<{ days: string[] }>('GET', apiPath`/admin/users/${userId}/presence`, { token, signal });

/**
 * Reads the same address as `getAdminUserPresence`, and the added `day` is what asks for one day's
 * records instead of the list of days. `before` is positional, so a first page passes undefined
 * for it explicitly.
 */
export const getAdminUserPresenceDay = (
  userId: string,
  day: string,
  before: string | undefined,
  token: string,
  signal?: AbortSignal,
) =>
  callApi<PresenceDayPage>('GET', withQuery(apiPath`/admin/users/${userId}/presence`, { day, before }), {
    token,
    signal,
  });

export const deleteAdminUser = (userId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/admin/users/${userId}`, { token });

/**
 * Sets and lifts the ban alike: the body carries the wanted state, and the answer has the same
 * shape.
 */
export const patchAdminUserBotBan = (userId: string, botBanned: boolean, token: string) =>
  callApi<{ botBanned: boolean }>('PATCH', apiPath`/admin/users/${userId}/bot-ban`, {
    token,
    body: { botBanned },
  });

/** Answers the record of the user, or of the bot, that was changed. */
export const patchAdminUserSuperVip = <Account extends AdminUserRecord | BotRecord = AdminUserRecord>(
  userId: string,
  superVip: boolean,
  token: string,
) => callApi<Account>('PATCH', apiPath`/admin/users/${userId}/super-vip`, { token, body: { superVip } });

export const getAdminUserSubscription = (userId: string, token: string) =>
  callApi<AdminSubscriptionStatus>('GET', apiPath`/admin/users/${userId}/subscription`, { token });

/** Adds days to a running subscription. */
export const postAdminUserSubscription = (userId: string, token: string, days = 30) =>
  callApi<AdminSubscriptionStatus>('POST', apiPath`/admin/users/${userId}/subscription`, {
    token,
    body: { days },
  });

export const patchAdminUser = (userId: string, body: AdminUserPatch, token: string) =>
  callApi<AdminUserRecord>('PATCH', apiPath`/admin/users/${userId}`, { token, body });

/**
 * The scope is the last segment of the path, so user "u1" with the default scope is read from
 * `/admin/users/u1/timeout`. The token comes before the user here, as in the two functions below.
 */
export const getAdminUserRestriction = (token: string, userId: string, scope: RestrictionScope = 'timeout') =>
  callApi<RestrictionStatus>('GET', apiPath`/admin/users/${userId}/${scope}`, { token });

/**
 * `scope` stands after the body because it has a default. Reading or lifting the restriction later
 * needs the same scope, since each scope is an address of its own.
 */
export const postAdminUserRestriction = (
  token: string,
  userId: string,
  body: RestrictionRequest,
  scope: RestrictionScope = 'timeout',
) => callApi<{ timeoutUntil: string }>('POST', apiPath`/admin/users/${userId}/${scope}`, { token, body });

/**
 * Without a scope it lifts the "timeout" one and leaves a restriction of another scope in place.
 */
export const deleteAdminUserRestriction = (
  token: string,
  userId: string,
  scope: RestrictionScope = 'timeout',
) => callApi<object>('DELETE', apiPath`/admin/users/${userId}/${scope}`, { token });

export const getAdminReports = (token: string) => callApi<ReportRecord[]>('GET', '/admin/reports', { token });

/** Drops every report against that user. */
export const deleteAdminReport = (token: string, reportedId: string) =>
  callApi<object>('DELETE', apiPath`/admin/reports/${reportedId}`, { token });

export const getAdminPayments = (token: string) =>
  callApi<PaymentRecord[]>('GET', '/admin/payments', { token });
