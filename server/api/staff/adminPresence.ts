/*
 * Answers administrators when a player was present, and the peaks of presence. Without a `day` the
 * answer lists the days, and `before` has no effect; with one it holds that day's visits.
 */
import { z } from 'zod';
import { userOrRefuse } from '../../players/account.ts';
import { listVisitDays, readPeaks, readVisitDay } from '../../staff/presenceHistory.ts';
import type { RouteFamily } from '../api.ts';

export const adminPresence: RouteFamily = (api, { now, store }) => {
  api.admin('GET', '/admin/users/:userId/presence', ({ param, query }) => {
    const { before, day } = query(z.object({ day: z.string().optional(), before: z.string().optional() }));
    const { id } = userOrRefuse(store, param('userId'));
    return day === undefined
      ? { days: listVisitDays(store, id, now()) }
      : readVisitDay(store, id, day, before, now());
  });
  api.admin('GET', '/admin/presence/peaks', () => readPeaks(store, now()));
};
