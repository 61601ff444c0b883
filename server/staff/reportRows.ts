/*
 * Turns the stored reports into rows for the staff's list. A report is joined with the accounts of
 * both sides as they are now, so names, pictures and a running timeout are current rather than
 * those at the time of reporting.
 */
import type { ReportRecord } from '#rules/records/staffPeople.ts';
import type { ServerContext } from '../context.ts';
import { restrictionStatus } from '../players/restrictions.ts';
import type { Report } from '../store/social.ts';
import { type Rows, writeRow } from './polledList.ts';

function reportRecord({ now, store }: ServerContext, report: Readonly<Report>): ReportRecord | null {
  const { createdAt, id, reason, reportedId, reporterId } = report;
  const reported = store.users.get(reportedId);
  const reporter = store.users.get(reporterId);
  if (!reported || !reporter) return null;
  return {
    id,
    reportedId,
    reportedUserId: reported.userId,
    reportedUserName: reported.fullName,
    reportedAvatarUrl: reported.avatarUrl,
    reportedTimeoutUntil: restrictionStatus(reported, 'timeout', now()).timeoutUntil,
    reporterUserId: reporter.userId,
    reporterName: reporter.fullName,
    reporterAvatarUrl: reporter.avatarUrl,
    reason,
    createdAt,
  };
}

/** The latest first. */
export function* writeReportRows(context: ServerContext): Rows {
  for (const report of [...context.store.reports.all()].reverse()) {
    const record = reportRecord(context, report);
    // A report whose reporter or reported account is gone yields null instead of a row.
    yield record && writeRow(record);
  }
}
