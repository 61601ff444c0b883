/*
 * Reads server metrics, the SMS credit and the result of a connectivity probe. The probe builds
 * its request by hand because it needs its own time limit and turns failures into `ApiError`s
 * itself.
 */
import type { Part } from '#rules/rest/routes.ts';
import { ApiError } from '../apiError.ts';
import {
  buildApiUrl,
  buildAuthHeaders,
  callApi,
  fetchWithin,
  isAbortError,
  parseApiResponse,
} from '../client.ts';
import { withQuery } from '../path.ts';

/** Long, because the server itself waits for another host. */
const CONNECTIVITY_PROBE_TIMEOUT_MS = 55_000;
const probePath = '/admin/system/connectivity-probe';

/**
 * The parameter is sent only to leave FTP out, as 0; by default it is undefined.
 */
export const getAdminSystemMetrics = (token: string, { includeFtp = true } = {}) =>
  callApi('GET', '/admin/system/metrics', { token, query: { includeFtp: includeFtp ? undefined : 0 } });

export async function getAdminSystemConnectivityProbe(
  token: string,
  signal?: AbortSignal,
): Promise<Part<typeof probePath, 'GET', 'answer'>> {
  // The current time makes the URL differ between probes, so a cache on the way does not answer
  // with an old result.
  const query: Part<typeof probePath, 'GET', 'query'> = { cb: Date.now() };
  const url = buildApiUrl(withQuery(probePath, query));
  const headers = await buildAuthHeaders(token);
  const response = await fetchWithin(CONNECTIVITY_PROBE_TIMEOUT_MS, url, {
    headers,
    cache: 'no-store',
    signal,
  }).catch((error: unknown) => {
    // Status 0 marks failures without an HTTP response; `fetch` reports a network failure as a
    // `TypeError`.
    if (isAbortError(error)) throw new ApiError('timeout', 0);
    if (error instanceof TypeError) throw new ApiError('network', 0);
    throw error;
  });
  return parseApiResponse(response);
}

export const getAdminSmsCredit = (token: string) => callApi('GET', '/admin/sms/credit', { token });
