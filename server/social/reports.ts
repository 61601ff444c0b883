import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';

export const reportKey = (reporterId: UserId, reportedId: UserId) => `${reporterId}:${reportedId}`;

export const reportReasonLength = 500;

/** Replaces an earlier report of the same player against the same other one. */
export function reportPlayer(
  { now, store }: ServerContext,
  reporterId: UserId,
  reportedId: UserId,
  reason: string,
) {
  const createdAt = new Date(now()).toISOString();
  store.reports.put({ id: reportKey(reporterId, reportedId), reporterId, reportedId, reason, createdAt });
}
