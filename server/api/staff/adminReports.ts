import type { ReportRecord } from '#rules/records/staffPeople.ts';
import { restrictionStatus } from '../../players/restrictions.ts';
import { Refusal } from '../../refusal.ts';
import { refuseUnlessAbove } from '../../staff/rights.ts';
import type { RouteFamily } from '../api.ts';

export const adminReports: RouteFamily = (api, context) => {
  const { now, store } = context;
  api.staff('GET', '/admin/reports', (): ReportRecord[] =>
    [...store.reports.all()].reverse().flatMap(({ createdAt, id, reason, reportedId, reporterId }) => {
      const reported = store.users.get(reportedId);
      const reporter = store.users.get(reporterId);
      if (!reported || !reporter) return [];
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
    }),
  );
  /** Deletes every report against this player. */
  api.staff('DELETE', '/admin/reports/:reportedId', ({ param, user }) => {
    const reported = store.users.get(param('reportedId'));
    if (reported) refuseUnlessAbove(user, reported);
    const found = store.reports.find('reported', param('reportedId'));
    if (found.length === 0) throw new Refusal('Report not found', 404);
    store.change(() => {
      for (const { id } of found) store.reports.delete(id);
    });
    return {};
  });
};
