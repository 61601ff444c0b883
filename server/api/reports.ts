/*
 * Lets a user report another player, list the players they have reported and withdraw a report. A
 * report is found by a key made of reporter and reported player, so clients never need an id of
 * the report itself.
 */
import { z } from 'zod';
import { userOrRefuse } from '../players/account.ts';
import { Refusal } from '../refusal.ts';
import { reportKey, reportPlayer, reportReasonLength } from '../social/reports.ts';
import type { RouteFamily } from './api.ts';

/**
 * The reason is trimmed before its length is checked, so one of only spaces is refused.
 */
const report = z.object({
  reportedUserId: z.string(),
  reason: z.string().trim().min(1).max(reportReasonLength),
});

export const reports: RouteFamily = (api, context) => {
  const { store } = context;
  api.user('GET', '/reports/mine', ({ user }) => ({
    reportedUserIds: store.reports.find('reporter', user.id).map(({ reportedId }) => reportedId),
  }));

  api.user(
    'POST',
    '/reports',
    ({ body, user }) => {
      const { reason, reportedUserId } = body(report);
      const reported = userOrRefuse(store, reportedUserId);
      // Compares the id of the record found, after an unknown player has been refused.
      if (reported.id === user.id) throw new Refusal('You cannot report yourself');
      reportPlayer(context, user.id, reported.id, reason);
      return { message: 'Report submitted successfully' };
    },
    { mostPerHour: 60 },
  );

  /** Addressed by the reported player's id, not by the report's. */
  api.user('DELETE', '/reports/:reportedId', ({ param, user }) => {
    // The key starts from the caller's own id, so another user's report about the same player is
    // out of reach and gives the 404.
    const found = store.reports.get(reportKey(user.id, param('reportedId')));
    if (!found) throw new Refusal('Report not found', 404);
    store.reports.delete(found.id);
    return { message: 'Report cancelled successfully' };
  });
};
