import type { ReportRecord } from '../../records/staffPeople.ts';

export interface AdminReportRoutes {
  '/admin/reports': { GET: { answer: ReportRecord[] } };
  /** Deletes every report against that user. */
  '/admin/reports/:reportedId': { DELETE: { answer: object } };
}
