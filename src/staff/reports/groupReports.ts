/*
 * Gathers a flat list of reports into one group for each reported user and sorts the groups. A
 * single pass fills a map by user id; the newest time of each group is then worked out once, ahead
 * of the sorting.
 */
import type { UserHandle, UserId } from '#rules/records/ids.ts';
import type { ReportRecord } from '#rules/records/staffPeople.ts';

export interface ReportGroup {
  /** UUID of the reported user. */
  reportedId: UserId;
  reportedUserName: string | null;
  reportedUserId: UserHandle;
  reportedAvatarUrl: string | null;
  reportedTimeoutUntil: string | null;
  /** In the order received. */
  reports: ReportRecord[];
}

/**
 * An unreadable time counts as 0, since NaN would spread through `Math.max` and upset the sorting.
 */
const latestTimeOf = ({ reports }: ReportGroup) =>
  reports.reduce((latest, { createdAt }) => Math.max(latest, Date.parse(createdAt) || 0), 0);

/** One group for each reported user: the most recently reported first, of equal ones that with more reports. */
export function groupReportsByUser(reports: readonly ReportRecord[]): ReportGroup[] {
  const groups = new Map<UserId, ReportGroup>();
  for (const report of reports) {
    // The user's details come from his first report; later ones only join the list.
    const { reportedId, reportedUserName, reportedUserId, reportedAvatarUrl, reportedTimeoutUntil } = report;
    const group = groups.get(reportedId);
    if (group) group.reports.push(report);
    else {
      groups.set(reportedId, {
        reportedId,
        reportedUserName,
        reportedUserId,
        reportedAvatarUrl,
        reportedTimeoutUntil: reportedTimeoutUntil ?? null,
        reports: [report],
      });
    }
  }
  // Equal times give 0 and let the count decide. Full ties keep the order in which the users first
  // appeared.
  return [...groups.values()]
    .map((group) => ({ group, time: latestTimeOf(group) }))
    .sort((one, other) => other.time - one.time || other.group.reports.length - one.group.reports.length)
    .map(({ group }) => group);
}
