import type { UserId } from '#rules/records/ids.ts';
import type { Method, MethodOf, ParamName, Part, Path, UserIdParam } from '#rules/rest/routes.ts';
import { API_BASE_URL, apiHostName } from '../addresses.ts';
import { deviceAuthMessages } from '../credentials/deviceAuthError.ts';
import { createProofToken } from '../credentials/deviceKey.ts';
import { getServerClockOffset, timeCall } from '../match/clock.ts';
import { ApiError } from './apiError.ts';
import { handleDailyGameLimitError } from './dailyLimit.ts';
import { fillPath, type QueryValues, withQuery } from './path.ts';
import { DeadLineError, whileRunning } from './running.ts';

/** Time limit for the response headers, and for each silence while the body is read. */
const API_TIMEOUT_MS = 25_000;

const unreachableText = `ارتباط با سرور قطع است. اتصال اینترنت یا دسترسی به ${apiHostName} را بررسی کنید.`;

export function buildApiUrl(path: string): string {
  const address = API_BASE_URL + (path.startsWith('/') ? path : `/${path}`);
  return address.startsWith('http') ? address : new URL(address, globalThis.location?.origin).href;
}

export async function buildAuthHeaders(token: string): Promise<Record<string, string>> {
  return { Authorization: `Bearer ${token}`, 'x-pop': await createProofToken() };
}

export const isAbortError = (error: unknown) =>
  typeof error === 'object' && error !== null && 'name' in error && error.name === 'AbortError';

/** `fetch` that is aborted after the time limit, by the caller's own signal or through `request`. */
export async function fetchWithin(
  timeoutMs: number,
  url: string,
  init: RequestInit = {},
  request = new AbortController(),
): Promise<Response> {
  const { signal } = init;
  const follow = () => request.abort(signal?.reason);
  if (signal?.aborted) follow();
  signal?.addEventListener('abort', follow, { once: true });
  const timer = setTimeout(() => request.abort(), timeoutMs);
  try {
    return await fetch(url, { ...init, signal: request.signal });
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', follow);
  }
}

function describeFailure(error: unknown): unknown {
  if (isAbortError(error)) return new ApiError(deviceAuthMessages.network, 0);
  // Browsers report a failed connection as a `TypeError`.
  return error instanceof TypeError ? new ApiError(unreachableText, 0) : error;
}

export async function fetchWithTimeout(
  url: string,
  init?: RequestInit,
  request?: AbortController,
): Promise<Response> {
  const learnTime = timeCall();
  try {
    const response = await fetchWithin(API_TIMEOUT_MS, url, init, request);
    learnTime(response.headers.get('Date'));
    return response;
  } catch (error) {
    throw describeFailure(error);
  }
}

/** Reads the body into memory, so that whoever gets the response need not wait for the network any more. */
async function readWhole(response: Response, request: AbortController): Promise<Response> {
  if (!response.body) return response;
  const reader = response.body.getReader();
  const pieces: Uint8Array[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    for (;;) {
      timer = setTimeout(() => request.abort(), API_TIMEOUT_MS);
      const { done, value } = await reader.read();
      clearTimeout(timer);
      if (done) break;
      pieces.push(value);
    }
  } catch (error) {
    throw describeFailure(error);
  } finally {
    clearTimeout(timer);
  }
  const body = new ReadableStream({
    start(controller) {
      for (const piece of pieces) controller.enqueue(piece);
      controller.close();
    },
  });
  const whole = new Response(body, response);
  // For the log; a response that a page has made has none.
  return Object.defineProperty(whole, 'url', { value: response.url });
}

/** Unvalidated: a failing server may send anything. */
interface RefusalBody {
  message?: unknown;
  retryAfter?: unknown;
  code?: unknown;
  timeoutUntil?: unknown;
  timeoutReason?: unknown;
}

const isRecord = (value: unknown): value is RefusalBody => typeof value === 'object' && value !== null;

/** Empty or invalid JSON is parsed as an empty object. */
export function parseJsonText<Value = unknown>(text: string): Value {
  try {
    return JSON.parse(text);
  } catch {
    return JSON.parse('{}');
  }
}

const textOrNothing = (value: unknown) => (typeof value === 'string' ? value : undefined);

function readRetryAfter(body: RefusalBody, headers: Headers): number | undefined {
  if (typeof body.retryAfter === 'number' && Number.isFinite(body.retryAfter)) {
    return Math.max(0, Math.ceil(body.retryAfter));
  }
  const header = headers.get('Retry-After')?.trim() ?? '';
  return /^\d+$/.test(header) ? Number(header) : undefined;
}

export const readRefusalMessage = (body: unknown, emptyText: string): string =>
  isRecord(body) && body.message != null ? String(body.message) : emptyText;

export function logRefusal(status: number, url: string, message: string, body: unknown) {
  console.error(`%c[NuVaro][api] ${status} ${url}\n→ ${message}`, 'color:#ef4444;font-weight:bold', {
    status,
    url,
    message,
    body,
  });
}

function throwRefusal(response: Response, text: string): never {
  const parsed = parseJsonText(text);
  const body = isRecord(parsed) ? parsed : {};
  const message = readRefusalMessage(body, 'Request failed');
  handleDailyGameLimitError({ code: body.code, message });
  logRefusal(response.status, response.url, message, parsed);
  console.trace('[NuVaro][api] request failed stack');
  throw new ApiError(
    message,
    response.status,
    readRetryAfter(body, response.headers),
    textOrNothing(body.code),
    textOrNothing(body.timeoutUntil),
    textOrNothing(body.timeoutReason),
  );
}

/** Returns the parsed body; throws an `ApiError` for an error status. */
export async function parseApiResponse<Answer>(response: Response): Promise<Answer> {
  if (!response.ok) throwRefusal(response, await response.text().catch(() => ''));
  const text = await response.text().catch(() => {
    // The connection was lost while the body was read.
    throw new ApiError(unreachableText, 0);
  });
  return parseJsonText<Answer>(text);
}

interface ApiCall {
  /** Session token; missing for the few calls that need no sign-in. */
  token?: string;
  /** Values of the path's `:name` parts; escaped, as they may come from other users. */
  params?: Record<string, string | number>;
  query?: QueryValues;
  /** Sent as JSON. */
  body?: object;
  form?: FormData;
  headers?: Record<string, string>;
  cache?: RequestCache;
  signal?: AbortSignal;
}

type Given<Name extends keyof ApiCall, Value, Otherwise = unknown> = [Value] extends [never]
  ? Otherwise
  : Record<Name, Value>;

/** The options that this method and path require. */
export type CallOf<P extends Path, M extends MethodOf<P>> = Omit<ApiCall, 'params' | 'query' | 'body'> &
  Given<
    'params',
    [ParamName<P>] extends [never]
      ? never
      : { [Name in ParamName<P>]: Name extends UserIdParam ? UserId : string | number }
  > &
  Given<'query', Part<P, M, 'query'>> &
  Given<'body', Part<P, M, 'body'> & object, { body?: Record<string, never> }>;

/** They end the session, so its end does not drop them. */
const endingCalls: readonly string[] = ['/auth/exit-impersonation', '/auth/logout'];

async function sendOnce(method: Method, template: string, call: ApiCall): Promise<Response> {
  const { body, cache, signal, token } = call;
  const url = buildApiUrl(withQuery(fillPath(template, call.params), call.query));
  const headers = { ...call.headers, ...(token !== undefined && (await buildAuthHeaders(token))) };
  if (body) headers['Content-Type'] = 'application/json';
  const init = { method, headers, body: body ? JSON.stringify(body) : call.form, cache, signal };
  const request = new AbortController();
  const owner = token && !endingCalls.includes(template) ? token : '';
  return whileRunning(request, owner, async () => {
    try {
      return await readWhole(await fetchWithTimeout(url, init, request), request);
    } catch (error) {
      throw request.signal.reason instanceof DeadLineError ? request.signal.reason : error;
    }
  });
}

/** What was sent on a dead connection is sent again if it only reads; the server may have handled anything else. */
async function sendOverLine(method: Method, template: string, call: ApiCall): Promise<Response> {
  for (;;) {
    try {
      return await sendOnce(method, template, call);
    } catch (error) {
      if (!(error instanceof DeadLineError)) throw error;
      if (method !== 'GET') throw new ApiError(deviceAuthMessages.network, 0);
    }
  }
}

/** Larger than any clock difference that arises during a request. */
const wrongClockMs = 60_000;

/**
 * Browsers send a request again when its connection breaks before the response. If the server had received the first
 * one, it refuses the copy, as both have the same proof.
 */
const isRefusedCopy = async (response: Response) =>
  response.status === 401 && (await response.clone().text()).includes('Device proof was used before');

async function send(method: Method, template: string, call: ApiCall): Promise<Response> {
  const offset = getServerClockOffset();
  const response = await sendOverLine(method, template, call);
  if (await isRefusedCopy(response)) {
    // What the server answered to the first one is lost.
    if (method !== 'GET') throw new ApiError(unreachableText, 0);
    return sendOverLine(method, template, call);
  }
  const wasClockWrong = Math.abs(getServerClockOffset() - offset) > wrongClockMs;
  // The proof had a wrong time, so the server did nothing. The response has corrected the clock, so a retry is safe.
  return response.status === 401 && call.token !== undefined && wasClockWrong
    ? sendOverLine(method, template, call)
    : response;
}

/** Methods, paths and the types of query, body and answer come from `rules/rest/`. */
export const sendApiCall = <P extends Path, M extends MethodOf<P>>(
  method: M,
  path: P,
  call: CallOf<P, M>,
): Promise<Response> => send(method, path, call);

export const callApi = async <P extends Path, M extends MethodOf<P>>(
  method: M,
  path: P,
  call: CallOf<P, M>,
): Promise<Part<P, M, 'answer'>> => parseApiResponse(await sendApiCall(method, path, call));
