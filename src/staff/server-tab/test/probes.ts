/*
 * Takes the single measurements of the server test and supplies a pause that can be cut short.
 * Requests made by the browser are timed here; for the server's own way to the download host, the
 * server is asked to measure and report. Both probes turn failures into samples instead of
 * throwing, so a caller can record each result the same way. Durations come from
 * `performance.now()`, which clock changes do not affect, and `at` is ordinary clock time.
 */
import { ApiError } from '#core/rest/apiError.ts';
import { buildApiUrl, fetchWithin, isAbortError } from '#core/rest/client.ts';
import { getAdminSystemConnectivityProbe } from '#core/rest/staff/adminServer.ts';
import type { ProbeSample } from './samples.ts';

const probeTimeoutMs = 45_000;

/** The download host need not allow other origins to read its answers. */
type ProbeMode = 'readable' | 'opaque';

export const apiHealthUrl = () => buildApiUrl('/health');

export const withoutEndingSlashes = (url: string) => url.replace(/\/+$/, '');

/**
 * The changing `cb` value gives requests different addresses, so a cache on the way is less likely
 * to answer in place of the host. It joins an existing query with "&".
 */
const withCacheBuster = (url: string) => `${url}${url.includes('?') ? '&' : '?'}cb=${Date.now()}`;

/** Ends early when the signal fires; never fails. */
export const sleepAbortable = (ms: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    // A signal that has already fired sends no further event, so without this check the sleep
    // would last its full time.
    if (signal.aborted) return resolve();
    // Serves both the timer and the abort, and undoes both. Otherwise each finished sleep would
    // leave a listener on a signal that is used again.
    const end = () => {
      clearTimeout(timer);
      signal.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    signal.addEventListener('abort', end);
  });

/**
 * `||` also replaces an empty error message with the fallback.
 */
const messageOr = (error: unknown, fallback: string) => (error instanceof Error && error.message) || fallback;

/** Measures one request; a failure is a sample too. */
export async function timedProbe(url: string, mode: ProbeMode, signal: AbortSignal): Promise<ProbeSample> {
  const start = performance.now();
  try {
    const response = await fetchWithin(probeTimeoutMs, withCacheBuster(url), {
      cache: 'no-store',
      mode: mode === 'opaque' ? 'no-cors' : 'cors',
      signal,
    });
    // A no-cors answer is opaque: its status reads 0 and `ok` is false even on success. In that
    // mode any answer counts as success, so an HTTP error page does too, and the status is stored
    // as null.
    const ok = mode === 'opaque' || response.ok;
    return {
      at: Date.now(),
      ok,
      durationMs: performance.now() - start,
      timedOut: false,
      error: ok ? null : `HTTP ${response.status}`,
      statusCode: response.status || null,
    };
  } catch (error) {
    const timedOut = isAbortError(error);
    return {
      at: Date.now(),
      ok: false,
      durationMs: performance.now() - start,
      timedOut,
      error: timedOut ? 'timeout' : messageOr(error, 'network'),
      statusCode: null,
    };
  }
}

/** The server measures its own way to the download host and says where the browser finds that host. */
export async function probeFromServer(
  token: string,
  signal: AbortSignal,
): Promise<{ sample: ProbeSample; downloadUrl: string }> {
  // Used only if the request fails. On success the sample takes the duration the server measured,
  // not the time the browser waited for the report.
  const start = performance.now();
  try {
    const { clientDownloadHostUrl, downloadHost } = await getAdminSystemConnectivityProbe(token, signal);
    const { durationMs, error, ok, statusCode } = downloadHost;
    const sample = { at: Date.now(), ok, durationMs, timedOut: error === 'timeout', error, statusCode };
    return { sample, downloadUrl: withoutEndingSlashes(clientDownloadHostUrl ?? '') };
  } catch (error) {
    // No measurement came back, so this sample describes the browser's failed request to the
    // server, with the time waited until it failed.
    const sample = {
      at: Date.now(),
      ok: false,
      durationMs: performance.now() - start,
      timedOut: error instanceof ApiError && error.message === 'timeout',
      error: messageOr(error, 'network'),
      statusCode: error instanceof ApiError ? error.statusCode : null,
    };
    return { sample, downloadUrl: '' };
  }
}
