// @vitest-environment jsdom
import { onlineManager, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ApiError } from '#core/rest/apiError.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { createServerDataCache, useServerDataReset } from './serverDataCache.ts';

const signIn = (id: string) => sessionStore.setState({ token: `token of ${id}`, user: { id } as UserRecord });

/**
 * The answer names the token it was asked with, so the text on the page shows whose data is
 * cached.
 */
const request = vi.fn(async (token: string) => `friends by ${token}`);

function Friends() {
  const isSignedIn = useIsSignedIn();
  const { data } = useQuery({
    queryKey: ['friends'],
    // The key does not contain the user, and the data never goes stale. Without the reset, the
    // second user would be shown the first one's friends.
    queryFn: () => request(readSessionToken()),
    enabled: isSignedIn,
    staleTime: Number.POSITIVE_INFINITY,
  });
  return data;
}

function Shell() {
  useServerDataReset();
  return <Friends />;
}

test('whoever is signed in sees only their own friends, and nobody asks without a session', async () => {
  const box = document.createElement('div');
  const root = createRoot(box);
  signIn('staff');
  root.render(
    <QueryClientProvider client={createServerDataCache()}>
      <Shell />
    </QueryClientProvider>,
  );
  await vi.waitFor(() => expect(box.textContent).toBe('friends by token of staff'));
  // The changed user id makes the shell reset the queries, and the mounted one asks again with the
  // new token.
  signIn('bot');
  await vi.waitFor(() => expect(box.textContent).toBe('friends by token of bot'));
  // The reset empties the data, and the disabled query does not ask again.
  sessionStore.setState({ token: null, user: null });
  await vi.waitFor(() => expect(box.textContent).toBe(''));
  expect(request.mock.calls).toEqual([['token of staff'], ['token of bot']]);
  root.unmount();
});

// A 404 is a refusal and is asked once. Status 0 and 502 lie outside 400 to 499, so the first
// request is followed by three retries, four in all.
test.each([
  [new ApiError('User not found', 404), 1],
  [new ApiError('', 0), 4],
  [new ApiError('', 502), 4],
])('%o is heard after %d requests, without a network too', async (error, requests) => {
  vi.useFakeTimers();
  // With the library's default network mode the requests would be held back while offline, and the
  // count would not be reached.
  onlineManager.setOnline(false);
  const ask = vi.fn().mockRejectedValue(error);
  const cache = createServerDataCache();
  const { retry } = cache.getDefaultOptions().queries ?? {};
  // The rejection is caught right away, as it occurs while the timers below are still being run.
  const answer = cache.fetchQuery({ queryKey: ['x'], queryFn: ask, retry }).catch(() => {});
  // Skips the waiting times between retries.
  await vi.runAllTimersAsync();
  await answer;
  expect(ask).toHaveBeenCalledTimes(requests);
  onlineManager.setOnline(true);
  vi.useRealTimers();
});
