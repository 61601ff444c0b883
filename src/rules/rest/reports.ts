/*
 * Types the calls that report a user, list whom the caller has reported and delete a report.
 */
import type { UserId } from '../records/ids.ts';

export interface ReportRoutes {
  '/reports': { POST: { body: { reportedUserId: UserId; reason: string }; answer: object } };
  '/reports/mine': { GET: { answer: { reportedUserIds: UserId[] } } };
  /** UUID of the reported user. */
  '/reports/:reportedId': { DELETE: { answer: object } };
}
