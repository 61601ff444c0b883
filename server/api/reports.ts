import { z } from 'zod';
import { userOrRefuse } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import type { RouteFamily } from './api.ts';

const report = z.object({ reportedUserId: z.string(), reason: z.string().trim().min(1).max(500) });

export const reports: RouteFamily = (api, { now, store }) => {
  const keyOf = (reporterId: string, reportedId: string) => `${reporterId}:${reportedId}`;

  api.user('GET', '/reports/mine', ({ user }) => ({
    reportedUserIds: store.reports.find('reporter', user.id).map(({ reportedId }) => reportedId),
  }));

  /** A new report replaces an earlier one against the same player. */
  api.user('POST', '/reports', ({ body, user }) => {
    const { reason, reportedUserId } = body(report);
    const reported = userOrRefuse(store, reportedUserId);
    if (reported.id === user.id) throw new Refusal('You cannot report yourself');
    const id = keyOf(user.id, reported.id);
    const createdAt = new Date(now()).toISOString();
    store.reports.put({ id, reporterId: user.id, reportedId: reported.id, reason, createdAt });
    return { message: 'Report submitted successfully' };
  });

  /** Addressed by the reported player's id, not by the report's. */
  api.user('DELETE', '/reports/:reportedId', ({ param, user }) => {
    const found = store.reports.get(keyOf(user.id, param('reportedId')));
    if (!found) throw new Refusal('Report not found', 404);
    store.reports.delete(found.id);
    return { message: 'Report cancelled successfully' };
  });
};
