import type { ReleaseSettings, SwitchedMessage } from '#rules/records/account.ts';
import type { Part } from '#rules/rest/routes.ts';
import { ApiError } from '../apiError.ts';
import {
  buildApiUrl,
  buildAuthHeaders,
  callApi,
  fetchWithin,
  isAbortError,
  parseApiResponse,
  sendApiCall,
} from '../client.ts';
import { withQuery } from '../path.ts';

/** Long, because the server itself waits for another host. */
const CONNECTIVITY_PROBE_TIMEOUT_MS = 55_000;
const probePath = '/admin/system/connectivity-probe';

export const getAdminLockdown = (token: string) => callApi('GET', '/admin/lockdown', { token });

export const patchAdminLockdown = (token: string, body: SwitchedMessage) =>
  callApi('PATCH', '/admin/lockdown', { token, body });

export const getAdminAnnouncement = (token: string) => callApi('GET', '/admin/announcement', { token });

export const patchAdminAnnouncement = (token: string, body: SwitchedMessage) =>
  callApi('PATCH', '/admin/announcement', { token, body });

export const getAdminRelease = (token: string) => callApi('GET', '/admin/release', { token });

export const patchAdminRelease = (token: string, body: ReleaseSettings) =>
  callApi('PATCH', '/admin/release', { token, body });

export const getAdminLocationsProvinces = (token: string) =>
  callApi('GET', '/admin/locations/provinces', { token });

export const getAdminLocationsProvinceCities = (token: string, provinceId: number) =>
  callApi('GET', '/admin/locations/provinces/:provinceId/cities', { token, params: { provinceId } });

export const postAdminLocationsCities = (token: string, body: { provinceId: number; name: string }) =>
  callApi('POST', '/admin/locations/cities', { token, body });

export const patchAdminLocationsCity = (token: string, cityId: number, body: { name: string }) =>
  callApi('PATCH', '/admin/locations/cities/:cityId', { token, params: { cityId }, body });

export const deleteAdminLocationsCity = (token: string, cityId: number) =>
  callApi('DELETE', '/admin/locations/cities/:cityId', { token, params: { cityId } });

export const getAdminSystemMetrics = (token: string, { includeFtp = true } = {}) =>
  callApi('GET', '/admin/system/metrics', { token, query: { includeFtp: includeFtp ? undefined : 0 } });

export async function getAdminSystemConnectivityProbe(
  token: string,
  signal?: AbortSignal,
): Promise<Part<typeof probePath, 'GET', 'answer'>> {
  const query: Part<typeof probePath, 'GET', 'query'> = { cb: Date.now() };
  const url = buildApiUrl(withQuery(probePath, query));
  const headers = await buildAuthHeaders(token);
  const response = await fetchWithin(CONNECTIVITY_PROBE_TIMEOUT_MS, url, {
    headers,
    cache: 'no-store',
    signal,
  }).catch((error: unknown) => {
    if (isAbortError(error)) throw new ApiError('timeout', 0);
    if (error instanceof TypeError) throw new ApiError('network', 0);
    throw error;
  });
  return parseApiResponse(response);
}

const folderQuery = (path: string) => ({ path: path || undefined });

/** Files on the upload host; the empty path is the root. */
export const getAdminSystemFtpBrowse = (token: string, path = '') =>
  callApi('GET', '/admin/system/ftp-browse', { token, query: folderQuery(path) });

export const postAdminSystemFtpDelete = (token: string, path: string) =>
  callApi('POST', '/admin/system/ftp-delete', { token, body: { path } });

/** Media files on the server itself. */
export const getAdminSystemFsBrowse = (token: string, path = '') =>
  callApi('GET', '/admin/system/fs-browse', { token, query: folderQuery(path) });

export const postAdminSystemFsDelete = (token: string, path: string) =>
  callApi('POST', '/admin/system/fs-delete', { token, body: { path } });

async function fetchServerFile(token: string, path: string): Promise<Response> {
  const response = await sendApiCall('GET', '/admin/system/fs-content', { token, query: { path } });
  if (!response.ok) await parseApiResponse(response);
  return response;
}

/** The caller must revoke the object URL when the file is no longer shown. */
export const getAdminSystemFsContentObjectUrl = async (token: string, path: string) =>
  URL.createObjectURL(await (await fetchServerFile(token, path)).blob());

export const getAdminSystemFsContentText = async (token: string, path: string) =>
  (await fetchServerFile(token, path)).text();

export const getAdminSmsCredit = (token: string) => callApi('GET', '/admin/sms/credit', { token });
