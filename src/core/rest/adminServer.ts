/*
 * Lets staff manage the lockdown, announcement, release and location settings, watch the server's
 * state, and browse its files. Most functions are one `callApi` request. The connectivity probe
 * builds its request from the client's parts, as it waits longer and translates failures itself,
 * and file contents are fetched as a raw response that is then read as a blob or as text.
 */
import type { LocationRecord, ReleaseSettings, SwitchedMessage } from '#runtime/rules/records/account.ts';
import type {
  ConnectivityProbeResult,
  MediaListing,
  SmsCredit,
  SystemMetrics,
} from '#runtime/rules/records/staffServer.ts';
import { ApiError } from './apiError.ts';
import {
  buildApiUrl,
  buildAuthHeaders,
  callApi,
  fetchWithin,
  isAbortError,
  parseApiResponse,
  sendApiCall,
} from './client.ts';
import { apiPath, withQuery } from './path.ts';

/** The server itself waits for another host. */
const CONNECTIVITY_PROBE_TIMEOUT_MS = 55_000;

export const getAdminLockdown = (token: string) =>
  callApi<SwitchedMessage>('GET', '/admin/lockdown', { token });

export const patchAdminLockdown = (token: string, body: SwitchedMessage) =>
  callApi<SwitchedMessage>('PATCH', '/admin/lockdown', { token, body });

export const getAdminAnnouncement = (token: string) =>
  callApi<SwitchedMessage>('GET', '/admin/announcement', { token });

export const patchAdminAnnouncement = (token: string, body: SwitchedMessage) =>
  callApi<SwitchedMessage>('PATCH', '/admin/announcement', { token, body });

export const getAdminRelease = (token: string) =>
  callApi<ReleaseSettings>('GET', '/admin/release', { token });

export const patchAdminRelease = (token: string, body: ReleaseSettings) =>
  callApi<ReleaseSettings>('PATCH', '/admin/release', { token, body });

export const getAdminLocationsProvinces = (token: string) =>
  callApi<LocationRecord[]>('GET', '/admin/locations/provinces', { token });

/**
 * Cities are read per province, so `provinceId` comes from a record of
 * `getAdminLocationsProvinces`.
 */
export const getAdminLocationsProvinceCities = (token: string, provinceId: number) =>
  callApi<LocationRecord[]>('GET', apiPath`/admin/locations/provinces/${provinceId}/cities`, { token });

export const postAdminLocationsCities = (token: string, body: { provinceId: number; name: string }) =>
  callApi<LocationRecord>('POST', '/admin/locations/cities', { token, body });

export const patchAdminLocationsCity = (token: string, cityId: number, body: { name: string }) =>
  callApi<LocationRecord>('PATCH', apiPath`/admin/locations/cities/${cityId}`, { token, body });

export const deleteAdminLocationsCity = (token: string, cityId: number) =>
  callApi<object>('DELETE', apiPath`/admin/locations/cities/${cityId}`, { token });

/**
 * The parameter is sent only to switch the part off: false becomes `includeFtp=0`, while true
 * passes undefined.
 */
export const getAdminSystemMetrics = (token: string, { includeFtp = true } = {}) =>
  callApi<SystemMetrics>(
    'GET',
    withQuery('/admin/system/metrics', { includeFtp: includeFtp ? undefined : 0 }),
    { token },
  );

export async function getAdminSystemConnectivityProbe(
  token: string,
  signal?: AbortSignal,
): Promise<ConnectivityProbeResult> {
  // The current time makes each address different, so together with `no-store` below an earlier
  // result isn't shown as a new one.
  const url = buildApiUrl(withQuery('/admin/system/connectivity-probe', { cb: Date.now() }));
  // `fetchWithin` is given its headers ready-made, so the token has to be turned into them first.
  const headers = await buildAuthHeaders(token);
  const response = await fetchWithin(CONNECTIVITY_PROBE_TIMEOUT_MS, url, {
    headers,
    cache: 'no-store',
    signal,
  }).catch((error: unknown) => {
    // Status 0 marks a call without a response, which is what `isUnanswered` looks for. An abort
    // by the caller's signal can end up here as well as the time limit.
    if (isAbortError(error)) throw new ApiError('timeout', 0);
    // `fetch` reports a failed connection as a TypeError. Other errors pass through unchanged.
    if (error instanceof TypeError) throw new ApiError('network', 0);
    throw error;
  });
  return parseApiResponse<ConnectivityProbeResult>(response);
}

/**
 * Turns the empty path into undefined, so the root is asked for without a folder: "" gives `{
 * path: undefined }`, "a/b" gives `{ path: "a/b" }`.
 */
const folderQuery = (path: string) => ({ path: path || undefined });

/** The upload host's files; the empty path is their root. */
export const getAdminSystemFtpBrowse = (token: string, path = '') =>
  callApi<MediaListing>('GET', withQuery('/admin/system/ftp-browse', folderQuery(path)), { token });

/**
 * The path travels in the body of a POST, not in the address.
 */
export const postAdminSystemFtpDelete = (token: string, path: string) =>
  callApi<object>('POST', '/admin/system/ftp-delete', { token, body: { path } });

/** The server's own media files. */
export const getAdminSystemFsBrowse = (token: string, path = '') =>
  callApi<MediaListing>('GET', withQuery('/admin/system/fs-browse', folderQuery(path)), { token });

export const postAdminSystemFsDelete = (token: string, path: string) =>
  callApi<object>('POST', '/admin/system/fs-delete', { token, body: { path } });

async function fetchServerFile(token: string, path: string): Promise<Response> {
  const response = await sendApiCall('GET', withQuery('/admin/system/fs-content', { path }), { token });
  // Called for the error it throws on a refusal. It reads the body, so only the response of a
  // successful call is handed on unread.
  if (!response.ok) await parseApiResponse(response);
  return response;
}

/** The caller revokes the address when the file is no longer shown. */
export const getAdminSystemFsContentObjectUrl = async (token: string, path: string) =>
  URL.createObjectURL(await (await fetchServerFile(token, path)).blob());

/**
 * Gives the contents as a string, so unlike the function above it leaves the caller no object URL
 * to revoke.
 */
export const getAdminSystemFsContentText = async (token: string, path: string) =>
  (await fetchServerFile(token, path)).text();

export const getAdminSmsCredit = (token: string) => callApi<SmsCredit>('GET', '/admin/sms/credit', { token });
