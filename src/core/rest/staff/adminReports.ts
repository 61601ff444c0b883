/*
 * Reads the reports and clears them per reported user: the delete path takes that user's id, not a
 * report's.
 */
import type { UserId } from '#rules/records/ids.ts';
import { callApi } from '../client.ts';

export const getAdminReports = (token: string) => callApi('GET', '/admin/reports', { token });

/** Deletes every report against that user. */
export const deleteAdminReport = (token: string, reportedId: UserId) =>
  callApi('DELETE', '/admin/reports/:reportedId', { token, params: { reportedId } });
