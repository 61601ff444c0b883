import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const postReports = (token: string, body: { reportedUserId: string; reason: string }) =>
  callApi<object>('POST', '/reports', { token, body });

/** Withdraws the caller's own report; the server names it by the reported user's UUID. */
export const deleteReport = (token: string, reportedUserId: string) =>
  callApi<object>('DELETE', apiPath`/reports/${reportedUserId}`, { token });

export const getReportsMine = (token: string) =>
  callApi<{ reportedUserIds: string[] }>('GET', '/reports/mine', { token });
