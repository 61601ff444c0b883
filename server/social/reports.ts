import type { ServerContext } from '../context.ts';

export const reportKey = (reporterId: string, reportedId: string) => `${reporterId}:${reportedId}`;

export const reportReasonLength = 500;

/** Replaces an earlier report of the same player against the same other one. */
export function reportPlayer(
  { now, store }: ServerContext,
  reporterId: string,
  reportedId: string,
  reason: string,
) {
  const createdAt = new Date(now()).toISOString();
  store.reports.put({ id: reportKey(reporterId, reportedId), reporterId, reportedId, reason, createdAt });
}
