import { z } from 'zod';
import type { ReportRecord } from '#rules/records/staffPeople.ts';
import { userOrRefuse } from '../players/account.ts';
import { restrictionStatus } from '../players/restrictions.ts';
import { Refusal } from '../refusal.ts';
import { reportKey, reportPlayer, reportReasonLength } from '../social/reports.ts';
import { refuseUnlessAbove } from '../staff/rights.ts';
import type { RouteFamily } from './api.ts';

const report = z.object({
  reportedUserId: z.string(),
  reason: z.string().trim().min(1).max(reportReasonLength),
});

export const reports: RouteFamily = (api, context) => {
  const { now, store } = context;
  api.user('GET', '/reports/mine', ({ user }) => ({
    reportedUserIds: store.reports.find('reporter', user.id).map(({ reportedId }) => reportedId),
  }));

  api.user(
    'POST',
    '/reports',
    ({ body, user }) => {
      const { reason, reportedUserId } = body(report);
      const reported = userOrRefuse(store, reportedUserId);
      if (reported.id === user.id) throw new Refusal('You cannot report yourself');
      reportPlayer(context, user.id, reported.id, reason);
      return { message: 'Report submitted successfully' };
    },
    { mostPerHour: 60 },
  );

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

  /** Addressed by the reported player's id, not by the report's. */
  api.user('DELETE', '/reports/:reportedId', ({ param, user }) => {
    const found = store.reports.get(reportKey(user.id, param('reportedId')));
    if (!found) throw new Refusal('Report not found', 404);
    store.reports.delete(found.id);
    return { message: 'Report cancelled successfully' };
  });
};
