/*
 * Lists the reports against players and deletes all those against one of them. The list goes
 * through a polled list whose revision moves with the clock.
 */
import { Refusal } from '../../refusal.ts';
import { createPolledList } from '../../staff/polledList.ts';
import { writeReportRows } from '../../staff/reportRows.ts';
import { refuseUnlessAbove } from '../../staff/rights.ts';
import type { RouteFamily } from '../api.ts';

export const adminReports: RouteFamily = (api, context) => {
  const { now, store } = context;
  const reports = createPolledList(
    // Always written anew, as timeouts also end by themselves.
    () => store.reports.revision + now(),
    () => writeReportRows(context),
  );
  api.staff('GET', '/admin/reports', (call) => reports.answer(call));
  /** Deletes every report against this player. */
  api.staff('DELETE', '/admin/reports/:reportedId', ({ param, user }) => {
    const reported = store.users.get(param('reportedId'));
    // Reports can remain after the account is gone; then there is no rank to compare and they may
    // still be deleted.
    if (reported) refuseUnlessAbove(user, reported);
    const found = store.reports.find('reported', param('reportedId'));
    if (found.length === 0) throw new Refusal('Report not found', 404);
    // One change for all deletions, so the reports go as a group.
    store.change(() => {
      for (const { id } of found) store.reports.delete(id);
    });
    return {};
  });
};
