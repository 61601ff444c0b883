// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { callApi, fetchWithTimeout } from './client.ts';
import { dailyLimitDialogStore, handleDailyGameLimitError } from './dailyLimit.ts';
import { getListWithEtag } from './listVersion.ts';
import { dropRequests, giveUpRequests } from './running.ts';
import { uploadWithProgress } from './uploadWithProgress.ts';

// Vitest hoists this above the imports, so the client gets the fixed proof "h.p.s" and needs no
// device key. It is still async, which is why tests below wait before they expect a fetch.
vi.mock('../credentials/deviceKey.ts', () => ({ createProofToken: async () => 'h.p.s' }));

const fetchMock = vi.fn<typeof fetch>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetchMock);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'trace').mockImplementation(() => undefined);
});

afterEach(() => {
  // Some tests switch to fake timers, and the dialog store is shared by the whole module, so both
  // are put back even after a failed test.
  vi.useRealTimers();
  vi.unstubAllGlobals();
  fetchMock.mockReset();
  dailyLimitDialogStore.getState().close();
});

/**
 * Queues one answer. Calls use them up in the order in which they reach `fetch`, so a test queues
 * exactly as many as it expects requests.
 */
const answer = (body: string, init?: ResponseInit) =>
  fetchMock.mockResolvedValueOnce(new Response(body, init));
/**
 * Turns the rejection into a value, so that a test can compare the error's fields. If the call
 * succeeded, its result would be compared instead and the test would fail.
 */
const refusal = () => callApi('GET', '/auth/me', {}).catch((error: unknown) => error);

/** The rest of the response never comes. */
const stopHalfway: typeof fetch = async (_url, init) => {
  const start = (body: ReadableStreamDefaultController) => {
    body.enqueue(new TextEncoder().encode('[1,'));
    // A real response body fails when its request is aborted. This copies that; otherwise the
    // reader would wait on the open stream forever.
    init?.signal?.addEventListener('abort', () => body.error(init.signal?.reason));
  };
  return new Response(new ReadableStream({ start }));
};

describe('calls', () => {
  it('sign with token and proof, and send JSON', async () => {
    answer('{"id":1}');
    await expect(callApi('POST', '/auth/logout', { token: 't', body: {} })).resolves.toEqual({ id: 1 });
    const [url, init] = fetchMock.mock.calls[0] ?? [];
    expect(url).toBe(`${location.origin}/api/auth/logout`);
    expect(init).toMatchObject({
      method: 'POST',
      body: '{}',
      headers: { Authorization: 'Bearer t', 'x-pop': 'h.p.s', 'Content-Type': 'application/json' },
    });
  });

  // Two calls start together, both are refused and both are sent again, which makes four requests.
  // The last call meets the same server time, is not repeated and fails: 2 + 2 + 1 = 5.
  it('are signed anew when the refusal tells that the clock is wrong, each of them, and only once', async () => {
    const refused = (time: number) =>
      new Response('{"message":"Device proof has expired"}', {
        status: 401,
        headers: { Date: new Date(time).toUTCString() },
      });
    const past = Date.now() - 3_600_000;
    // Both refusals are queued ahead of the answers, so that each of the two calls meets one
    // before either is repeated.
    for (let call = 0; call < 2; call += 1) fetchMock.mockResolvedValueOnce(refused(past));
    answer('1');
    answer('2');
    const calls = [1, 2].map(() => callApi('GET', '/auth/me', { token: 't' }));
    expect(await Promise.all(calls)).toEqual([1, 2]);
    fetchMock.mockResolvedValueOnce(refused(past));
    await expect(callApi('GET', '/auth/me', { token: 't' })).rejects.toMatchObject({ statusCode: 401 });
    expect(fetchMock).toHaveBeenCalledTimes(5);
  });

  it('that the browser has sent twice are no refusals', async () => {
    // The message tells that a copy of the same request came first. A GET is simply sent again,
    // but a POST may already have taken effect, so it fails with status 0, like a lost answer.
    // That gives 2 + 1 = 3 requests.
    const copy = () => answer('{"message":"Device proof was used before"}', { status: 401 });
    copy();
    answer('1');
    expect(await callApi('GET', '/auth/me', { token: 't' })).toBe(1);
    copy();
    await expect(callApi('POST', '/auth/logout', { token: 't' })).rejects.toMatchObject({ statusCode: 0 });
    expect(fetchMock).toHaveBeenCalledTimes(3);
  });

  it('of a session that is ending are dropped, except the one that ends it', async () => {
    fetchMock.mockImplementation(
      (url, init) =>
        new Promise((resolve, reject) => {
          const refuse = () => reject(init?.signal?.reason);
          // A listener added to an aborted signal isn't called, so that case is checked first. The
          // later `resolve` then has no effect, as a promise settles once.
          if (init?.signal?.aborted) refuse();
          init?.signal?.addEventListener('abort', refuse);
          if (!String(url).endsWith('/friends')) resolve(new Response('1'));
        }),
    );
    const readFriends = (token: string) => callApi('GET', '/friends', { token });
    const early = readFriends('old');
    // Attached before the requests are dropped, so the rejection has a handler from the start and
    // isn't reported as unhandled.
    const refused = expect(early).rejects.toMatchObject({ statusCode: 0 });
    // The proof is awaited before `fetch` is called. Without this wait the request would be
    // dropped before it was sent, and the test would miss the running one.
    await vi.waitFor(() => expect(fetchMock).toHaveBeenCalledOnce());
    dropRequests('old');
    await refused;
    // The token stays barred after the drop: a new call with it fails too, while logging out still
    // gets through and another token isn't affected.
    await expect(readFriends('old')).rejects.toMatchObject({ statusCode: 0 });
    expect(await callApi('POST', '/auth/logout', { token: 'old' })).toBe(1);
    expect(await callApi('GET', '/auth/me', { token: 'new' })).toBe(1);
  });

  it('on a dead connection are sent again when they only read, and fail otherwise', async () => {
    // Never answers; it rejects only when the request is aborted, with the signal's own reason.
    const die = (_url: unknown, init?: RequestInit) =>
      new Promise<Response>((_resolve, reject) => {
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
      });
    // Used up in the order of the calls: the first read has half an answer, the second read and
    // the write have none. So a read is repeated even after its response has begun.
    fetchMock.mockImplementationOnce(stopHalfway).mockImplementationOnce(die).mockImplementationOnce(die);
    const reading = [callApi('GET', '/auth/me', { token: 't' }), callApi('GET', '/friends', { token: 't' })];
    const writing = callApi('POST', '/auth/logout', { token: 't' });
    const failed = expect(writing).rejects.toMatchObject({ statusCode: 0 });
    // All three must be running when `giveUpRequests` is called, since it is their repetition that
    // is tested.
    await vi.waitFor(() => expect(fetchMock).toHaveBeenCalledTimes(3));
    answer('1');
    answer('2');
    giveUpRequests();
    expect(await Promise.all(reading)).toEqual([1, 2]);
    await failed;
    // Three first attempts and two repeated reads. The POST isn't among the repeats, because the
    // server may have carried it out.
    expect(fetchMock).toHaveBeenCalledTimes(5);
  });

  // The text `null` is a valid answer and stays null, while an empty body becomes `{}`, so callers
  // that expect an object get one.
  it('read "nothing" and an empty answer apart', async () => {
    answer('null');
    await expect(callApi('GET', '/auth/me', {})).resolves.toBeNull();
    answer('');
    await expect(callApi('GET', '/auth/me', {})).resolves.toEqual({});
  });

  it('end when the rest of an answer does not come', async () => {
    vi.useFakeTimers();
    fetchMock.mockImplementation(stopHalfway);
    const outcome = refusal();
    // The headers arrive at once, so this shows that the time limit also covers reading the body.
    await vi.advanceTimersByTimeAsync(25_000);
    expect(await outcome).toMatchObject({ statusCode: 0 });
  });

  // The status is 200, but a body that breaks off counts as no response, so the error has status 0
  // and `isUnanswered` holds for it.
  it('take half an answer for none', async () => {
    const broken = new ReadableStream({ start: (controller) => controller.error(new TypeError('lost')) });
    fetchMock.mockResolvedValueOnce(new Response(broken));
    expect(await refusal()).toMatchObject({ statusCode: 0 });
  });
});

describe('refusals', () => {
  // Each row gives the body, the headers and the expected fields. Bodies that aren't JSON objects
  // get the general message, and a code that isn't a string is dropped. The header counts only as
  // a whole number: " 12 " gives 12, "1.5" nothing. The body's own value wins over it and is
  // rounded up, 2.2 to 3, and -4 becomes 0.
  it.each([
    ['<html>', {}, { message: 'Request failed', retryAfter: undefined }],
    ['null', {}, { message: 'Request failed' }],
    ['"no"', {}, { message: 'Request failed' }],
    ['{"message":"No","code":7}', {}, { message: 'No', code: undefined }],
    ['{}', { 'Retry-After': ' 12 ' }, { retryAfter: 12 }],
    ['{}', { 'Retry-After': '1.5' }, { retryAfter: undefined }],
    ['{"retryAfter":2.2}', { 'Retry-After': '12' }, { retryAfter: 3 }],
    ['{"retryAfter":-4}', {}, { retryAfter: 0 }],
    ['{"timeoutUntil":"2030","timeoutReason":"r"}', {}, { timeoutUntil: '2030', timeoutReason: 'r' }],
  ])('%s %o', async (body, headers, expected) => {
    answer(body, { status: 429, headers });
    expect(await refusal()).toMatchObject({ statusCode: 429, ...expected });
  });

  const aboutSara = 'بازیکن «سارا» به سقف 10 بازی روزانه رسیده است';
  // The code alone is enough. Otherwise the message decides, with Persian or Latin digits. One
  // that names another player is kept in `othersLimit` for the dialog, while the same words after
  // a greeting don't count, and a null message is no limit either.
  it.each([
    [{ code: 'DAILY_GAME_LIMIT' }, true, null],
    [{ message: 'به سقف ۱۰ بازی روزانه رسیده\u200cاید' }, true, null],
    [{ message: aboutSara }, true, aboutSara],
    [{ message: 'سلام، به سقف ۱۰ بازی روزانه رسیده است' }, false, null],
    [{ message: null }, false, null],
  ])('daily limit %o', (failure, isLimit, othersLimit) => {
    expect(handleDailyGameLimitError(failure)).toBe(isLimit);
    expect(dailyLimitDialogStore.getState()).toMatchObject(
      isLimit ? { dialog: 'limit', othersLimit } : { dialog: null },
    );
  });
});

describe('time limit and aborts', () => {
  // Stands for a server that doesn't answer: the promise settles only through the signal,
  // including one that was aborted before the call.
  const hang = (_url: unknown, init?: RequestInit) =>
    new Promise<Response>((_resolve, reject) => {
      const { signal } = init ?? {};
      if (signal?.aborted) reject(signal.reason);
      signal?.addEventListener('abort', () => reject(signal.reason));
    });

  it('gives up after 25 seconds', async () => {
    vi.useFakeTimers();
    fetchMock.mockImplementation(hang);
    const outcome = fetchWithTimeout('/x').catch((error: unknown) => error);
    // One millisecond before the limit the timer is still pending; the next one ends the call.
    await vi.advanceTimersByTimeAsync(24_999);
    expect(vi.getTimerCount()).toBe(1);
    await vi.advanceTimersByTimeAsync(1);
    expect(await outcome).toMatchObject({ statusCode: 0 });
  });

  // A plain `abort()` carries the browser's standard AbortError, which becomes an error with
  // status 0. A reason given by the caller comes back unchanged, so the caller can recognise its
  // own abort.
  it('follows the caller, whose own reason comes back', async () => {
    fetchMock.mockImplementation(hang);
    const plain = new AbortController();
    const ended = fetchWithTimeout('/x', { signal: plain.signal });
    plain.abort();
    await expect(ended).rejects.toMatchObject({ statusCode: 0 });
    await expect(fetchWithTimeout('/x', { signal: AbortSignal.abort('left') })).rejects.toBe('left');
  });

  // The same hanging call is ended in two ways. It uses a token of its own, because `dropRequests`
  // bars a token for later calls as well and would disturb tests that share it.
  it.each<[string, (page: AbortController) => void, unknown]>([
    ['its caller', (page) => page.abort('left'), 'left'],
    ['the end of its session', () => dropRequests('ending'), expect.objectContaining({ statusCode: 0 })],
  ])('lets a call be ended by %s', async (_what, end, expected) => {
    fetchMock.mockImplementation(hang);
    const page = new AbortController();
    const call = callApi('GET', '/friends', { token: 'ending', signal: page.signal });
    const outcome = call.catch((error: unknown) => error);
    await vi.waitFor(() => expect(fetchMock).toHaveBeenCalledOnce());
    end(page);
    expect(await outcome).toEqual(expected);
  });

  it('names the host when it is out of reach', async () => {
    fetchMock.mockRejectedValue(new TypeError('Failed to fetch'));
    // The relative address resolves against the jsdom page, whose host is localhost, and `toThrow`
    // looks for this text anywhere in the message.
    await expect(fetchWithTimeout('/x')).rejects.toThrow('دسترسی به localhost را');
  });
});

describe('paths', () => {
  const join = (roomId: string) => callApi('POST', '/rooms/:roomId/join', { params: { roomId } });

  // A slash, "?" or "#" in an id is encoded, so it can't change the route. Half a surrogate pair,
  // on which `encodeURIComponent` would throw, is sent as the replacement character U+FFFD. The
  // last row shows that an inserted id isn't taken for a placeholder again.
  it.each([
    ['a1-b2', '/rooms/a1-b2/join'],
    ['../friends', '/rooms/..%2Ffriends/join'],
    ['a?b#c\ud83d', '/rooms/a%3Fb%23c%EF%BF%BD/join'],
    [':roomId', '/rooms/%3AroomId/join'],
  ])('keep the id "%s" inside its place', async (id, path) => {
    answer('{}');
    await join(id);
    expect(fetchMock.mock.calls[0]?.[0]).toBe(`${location.origin}/api${path}`);
  });

  // Encoding can't help with these: dots need no escape, and URL parsing resolves "." and ".." as
  // path steps, so `/rooms/../join` would become `/join`. An empty id would leave its segment
  // blank. The call is therefore rejected before `fetch`, with the id in the middle of the path or
  // at its end.
  it.each(['', '.', '..'])('refuse "%s"', async (id) => {
    await expect(join(id)).rejects.toThrow('Invalid identifier');
    await expect(callApi('GET', '/rooms/:roomId', { params: { roomId: id } })).rejects.toThrow(
      'Invalid identifier',
    );
    expect(fetchMock).not.toHaveBeenCalled();
  });
});

describe('list versions', () => {
  it('sends the held version and keeps it when nothing changed', async () => {
    // The weak mark and the quotes are stripped, so `W/"v1"` is held as `v1`. It is sent back both
    // in the query and, quoted again, in `If-None-Match`.
    answer('[1]', { headers: { ETag: 'W/"v1"' } });
    const first = await getListWithEtag('/admin/rooms', 't', null);
    expect(first).toEqual({ items: [1], etag: 'v1', notModified: false });
    // The body has to be null, as the Response constructor throws when a 304 is given one.
    fetchMock.mockResolvedValueOnce(new Response(null, { status: 304 }));
    const second = await getListWithEtag('/admin/rooms', 't', first.etag);
    expect(second).toEqual({ items: [], etag: 'v1', notModified: true });
    const [url, init] = fetchMock.mock.calls[1] ?? [];
    expect(url).toContain('/admin/rooms?etag=v1');
    expect(init?.headers).toMatchObject({ 'If-None-Match': '"v1"' });
  });
});

describe('uploads', () => {
  // Stands in for XMLHttpRequest. It sends nothing: a test takes the newest instance from `last`
  // and calls the handlers that the upload has set on it.
  class FakeRequest {
    static last: FakeRequest;
    upload: { onprogress?: (event: object) => void; onload?: () => void } = {};
    onload?: () => void;
    onerror?: () => void;
    status = 200;
    responseText = '';
    open = vi.fn();
    setRequestHeader = vi.fn();
    send = vi.fn();
    onabort?: () => void;
    /**
     * Looks the handler up when called, so one that is set after construction is still reached, as
     * with a real request.
     */
    abort = () => this.onabort?.();
    constructor() {
      FakeRequest.last = this;
    }
    answer(status: number, text: string) {
      this.status = status;
      this.responseText = text;
      this.onload?.();
    }
  }

  async function startUpload() {
    // Has to happen before the upload starts, so that the timers it sets are the fake ones.
    vi.useFakeTimers();
    vi.stubGlobal('XMLHttpRequest', FakeRequest);
    const percents: number[] = [];
    const outcome = uploadWithProgress('/uploads/chat-image', 't', new FormData(), (percent) =>
      percents.push(percent),
    ).catch((error: unknown) => error);
    // Lets the pending promises run, the proof among them, so that the request exists and `last`
    // is this upload's own.
    await vi.advanceTimersByTimeAsync(0);
    return { request: FakeRequest.last, percents, outcome };
  }

  // Sent bytes fill the first 80 percent: 1 of 2 gives 40, and 1 of 4 would give 20, which isn't
  // reported because it is lower. When all is sent it stands at 80, then creeps in shrinking steps
  // to 99 at most. 100 comes only with the server's answer, and no timer is left behind.
  it('progresses evenly, then creeps, and never goes back', async () => {
    const { request, percents, outcome } = await startUpload();
    request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 });
    request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 });
    request.upload.onload?.();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(percents).toEqual([40, 80, 83, 85, 87, 89, 91, 92, 93, 94, 95, 96, 97, 98, 99]);
    request.answer(200, '{"success":true,"url":"u"}');
    expect(await outcome).toEqual({ success: true, url: 'u' });
    expect(percents.at(-1)).toBe(100);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('ends when its connection is dead, or when nothing has moved for long', async () => {
    const message = 'خطا در برقراری ارتباط با سرور آپلود';
    const dead = await startUpload();
    giveUpRequests();
    expect(await dead.outcome).toMatchObject({ message, statusCode: 0 });
    const stuck = await startUpload();
    // The limit counts from the last movement, not from the start: after 80 + 80 seconds the
    // upload still runs because it progressed halfway. Ten seconds more, 90 after that progress,
    // it has ended.
    await vi.advanceTimersByTimeAsync(80_000);
    stuck.request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 });
    await vi.advanceTimersByTimeAsync(80_000);
    expect(stuck.percents).toEqual([40]);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await stuck.outcome).toMatchObject({ message, statusCode: 0 });
  });

  // A 200 isn't enough: the answer must report success and also contain a url. The error keeps the
  // HTTP status, 200 included, and takes the server's message if there is one.
  it.each([
    [200, '{"success":false}', 'آپلود ناموفق بود.'],
    [200, '{"success":true}', 'آپلود ناموفق بود.'],
    [413, '{"message":"Too large"}', 'Too large'],
    [502, '<html>', 'Request failed'],
  ])('fails on %i %s', async (status, text, message) => {
    const { request, outcome } = await startUpload();
    request.answer(status, text);
    expect(await outcome).toMatchObject({ message, statusCode: status });
  });
});
