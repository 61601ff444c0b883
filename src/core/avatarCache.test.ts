/*
 * Runs the avatar cache against a mocked `fetch` and a map that plays the part of the browser's
 * Cache Storage. Fake timers freeze the clock, so the fifteen-second pause and the order of use
 * depend only on explicit advances. Each test starts from a freshly imported module; `reload`
 * repeats that import in the middle of a test and leaves the stored pictures in place.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type * as AvatarCacheModule from './avatarCache.ts';

let cache: typeof AvatarCacheModule;
const fetchMock = vi.fn<typeof fetch>();
const stored = new Map<string, Response>();
const store = {
  // The body of a `Response` can be read only once, so a clone is handed out and the stored one
  // stays readable.
  match: async (url: string) => stored.get(url)?.clone(),
  put: async (url: string, response: Response) => void stored.set(url, response),
  delete: async (url: string) => stored.delete(url),
};

const picture = (text = 'bytes', type = 'image/png') =>
  new Response(text, { headers: { 'Content-Type': type } });
const serve = (status: number, response = new Response(null, { status })) =>
  fetchMock.mockImplementation(async () => response.clone());
const sentMethods = () => fetchMock.mock.calls.map(([, init]) => init?.method ?? 'GET');

/** Simulates a reload of the page: empty memory, same stored pictures. */
async function reload() {
  // The next import evaluates the module again, which empties its maps, while `stored` belongs to
  // this test and survives.
  vi.resetModules();
  fetchMock.mockClear();
  cache = await import('./avatarCache.ts');
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', fetchMock);
  vi.stubGlobal('caches', { open: async () => store });
  stored.clear();
  await reload();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  fetchMock.mockReset();
});

describe('avatar cache', () => {
  it('downloads once for many askers and keeps the picture over a reload', async () => {
    serve(200, picture());
    // All three calls start before the first has finished, so they share one pending load.
    const results = await Promise.all([1, 2, 3].map(() => cache.resolveAvatarDisplayUrl('a')));
    expect(new Set(results.map((result) => JSON.stringify(result))).size).toBe(1);
    expect(sentMethods()).toEqual(['GET']);
    expect(results[0]).toEqual({ status: 'ok', displayUrl: cache.peekCachedAvatarUrl('a') });
    await reload();
    // Without revalidation there is no HEAD request either, so an untouched `fetch` proves that
    // the bytes came from the store.
    expect(await cache.resolveAvatarDisplayUrl('a', { revalidate: false })).toMatchObject({ status: 'ok' });
    expect(fetchMock).not.toHaveBeenCalled();
  });

  it('asks whether a held picture still exists, at most every fifteen seconds', async () => {
    serve(200, picture());
    await cache.resolveAvatarDisplayUrl('a');
    await cache.resolveAvatarDisplayUrl('a');
    expect(sentMethods()).toEqual(['GET']);
    // The pause ends at exactly 15,000 ms, because the cache compares with `<`.
    vi.advanceTimersByTime(15_000);
    serve(410);
    const onMissing = vi.fn();
    await cache.resolveAvatarDisplayUrl('a', { onMissing });
    await vi.waitFor(() => expect(onMissing).toHaveBeenCalledOnce());
    expect(sentMethods()).toEqual(['GET', 'HEAD']);
    expect(await cache.resolveAvatarDisplayUrl('a')).toEqual({ status: 'missing' });
    expect([stored.size, cache.peekCachedAvatarUrl('a'), sentMethods().length]).toEqual([0, null, 2]);
  });

  // A 410 counts as a deletion only in answer to the HEAD check; a download accepts 404 alone as
  // proof.
  it.each([
    ['an error page', () => serve(200, picture('<html>', 'text/html; charset=utf-8')), 'unavailable'],
    ['an empty answer', () => serve(200, picture('')), 'unavailable'],
    ['410 to a download', () => serve(410), 'unavailable'],
    ['no network', () => fetchMock.mockRejectedValue(new TypeError('offline')), 'unavailable'],
    ['404', () => serve(404), 'missing'],
  ])('%s', async (_name, arrange, status) => {
    arrange();
    const onMissing = vi.fn();
    expect(await cache.resolveAvatarDisplayUrl('a', { onMissing })).toEqual({ status });
    expect(onMissing).toHaveBeenCalledTimes(status === 'missing' ? 1 : 0);
    expect(cache.isAvatarUrlKnownMissing('a')).toBe(status === 'missing');
    expect(stored.size).toBe(0);
  });

  it('lets the least recently used picture go', async () => {
    fetchMock.mockImplementation(async (url) => picture(String(url)));
    const revoke = vi.spyOn(URL, 'revokeObjectURL');
    for (let index = 0; index < 200; index++) {
      await cache.resolveAvatarDisplayUrl(`p${index}`);
      // Gives each picture its own time of use, so that the oldest one is unambiguous.
      vi.advanceTimersByTime(1);
    }
    const secondUrl = cache.peekCachedAvatarUrl('p1');
    vi.advanceTimersByTime(1);
    cache.peekCachedAvatarUrl('p0');
    // Now `p1` was used longest ago, although `p0` was loaded first: use decides, not loading. The
    // 201st picture then pushes out `p1`.
    for (let index = 2; index < 200; index++) cache.peekCachedAvatarUrl(`p${index}`);
    vi.advanceTimersByTime(1);
    await cache.resolveAvatarDisplayUrl('one more');
    expect(revoke.mock.calls).toEqual([[secondUrl]]);
    expect(cache.peekCachedAvatarUrl('p1')).toBeNull();
    expect(cache.peekCachedAvatarUrl('p0')).not.toBeNull();
  });

  it('works without a store, and forgets deleted pictures of a user', async () => {
    vi.stubGlobal('caches', undefined);
    serve(200, picture());
    expect(await cache.resolveAvatarDisplayUrl('a')).toMatchObject({ status: 'ok' });
    cache.rememberAvatarUrlForUser('u', 'a');
    expect(cache.peekLastAvatarUrlForUser('u')).toBe('a');
    // The user's entry stays in its map; the lookup hides it because the URL is now known to be
    // missing.
    await cache.invalidateAvatarImageCache('a');
    expect(cache.peekLastAvatarUrlForUser('u')).toBeNull();
  });
});
