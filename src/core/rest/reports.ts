import type { UserId } from '#rules/records/ids.ts';
import { callApi } from './client.ts';

export const postReports = (token: string, body: { reportedUserId: UserId; reason: string }) =>
  callApi('POST', '/reports', { token, body });

/** Withdraws the caller's own report, identified by the reported user's UUID. */
export const deleteReport = (token: string, reportedId: UserId) =>
  callApi('DELETE', '/reports/:reportedId', { token, params: { reportedId } });

export const getReportsMine = (token: string) => callApi('GET', '/reports/mine', { token });
