/*
 * Reads, sets and lifts a restriction of a user. The scope is the last segment of the path, and
 * all three functions default to 'timeout'.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { RestrictionRequest, RestrictionScope } from '#rules/records/staffPeople.ts';
import { callApi } from '../client.ts';

/**
 * The scope goes into the template and not into `params`: 'timeout' gives
 * "/admin/users/:userId/timeout", where only `:userId` remains to be filled.
 */
export const getAdminUserRestriction = (token: string, userId: UserId, scope: RestrictionScope = 'timeout') =>
  callApi('GET', `/admin/users/:userId/${scope}`, { token, params: { userId } });

export const postAdminUserRestriction = (
  token: string,
  userId: UserId,
  body: RestrictionRequest,
  scope: RestrictionScope = 'timeout',
) => callApi('POST', `/admin/users/:userId/${scope}`, { token, params: { userId }, body });

export const deleteAdminUserRestriction = (
  token: string,
  userId: UserId,
  scope: RestrictionScope = 'timeout',
) => callApi('DELETE', `/admin/users/:userId/${scope}`, { token, params: { userId } });
