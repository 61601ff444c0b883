/*
 * Reads presence peaks and the presence of one user. Both user functions call the same endpoint:
 * without a day it lists days, with a day it gives intervals. Each checks which shape came back.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { PresenceDayPage } from '#rules/records/staffPeople.ts';
import { callApi } from '../client.ts';

export const getAdminPresencePeaks = (token: string, signal?: AbortSignal) =>
  callApi('GET', '/admin/presence/peaks', { token, signal });

/** Days with records, as "YYYY-MM-DD" in Tehran's time. */
export async function getAdminUserPresence(userId: UserId, token: string, signal?: AbortSignal) {
  const path = '/admin/users/:userId/presence';
  const answer = await callApi('GET', path, { token, params: { userId }, query: {}, signal });
  return { days: 'days' in answer ? answer.days : [] };
}

export async function getAdminUserPresenceDay(
  userId: UserId,
  day: string,
  before: string | undefined,
  token: string,
  signal?: AbortSignal,
): Promise<PresenceDayPage> {
  const path = '/admin/users/:userId/presence';
  const answer = await callApi('GET', path, { token, params: { userId }, query: { day, before }, signal });
  // An answer of the other shape becomes an empty last page instead of reaching the caller.
  return 'intervals' in answer ? answer : { intervals: [], nextBefore: null };
}
