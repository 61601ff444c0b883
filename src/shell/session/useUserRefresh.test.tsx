// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#core/rest/apiError.ts';
import { sessionStore } from '#core/session/store.ts';
import { handleSessionError, sessionErrorStore } from './sessionErrors.ts';
import { useUserRefresh } from './useUserRefresh.ts';

const refreshCurrentUser = vi.fn();
const isCovered = () => sessionErrorStore.getState().isOpen;
/**
 * Advances the fake clock inside `act`, so that due timers, their promises and the renders they
 * cause are settled before the next assertion.
 */
const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
const unreachable = new ApiError('', 0);
let root: Root;

function Shell() {
  useUserRefresh(false);
  return null;
}

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  refreshCurrentUser.mockReset().mockResolvedValue(undefined);
  // Has to precede the render, as the hook loads nothing unless the status is `authenticated`.
  sessionStore.setState({ status: 'authenticated', token: 'token', refreshCurrentUser });
  root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Shell />));
});
afterEach(() => {
  act(() => root.unmount());
  sessionErrorStore.setState(sessionErrorStore.getInitialState());
  vi.useRealTimers();
});

test('one failed request covers nothing, a lasting loss does until a request succeeds', async () => {
  refreshCurrentUser.mockRejectedValueOnce(unreachable);
  // Mounting made call 1. Call 2 at 45 s fails silently, and the retry at 50 s is call 3, inside
  // the 5 seconds passed next.
  await pass(46);
  expect(refreshCurrentUser).toHaveBeenCalledTimes(2);
  expect(isCovered()).toBe(false);
  await pass(5);
  expect(refreshCurrentUser).toHaveBeenCalledTimes(3);
  expect(isCovered()).toBe(false);

  refreshCurrentUser.mockRejectedValue(unreachable);
  // Runs from 51 s to 102 s: the request at 95 s is the first failure and stays silent, the retry
  // at 100 s is the second and opens the dialog.
  await pass(51);
  expect(isCovered()).toBe(true);
  await pass(20);
  expect(isCovered()).toBe(true);
  refreshCurrentUser.mockResolvedValue(undefined);
  await pass(5);
  expect(isCovered()).toBe(false);
});

test('a server that asks for patience is left alone as long as it says', async () => {
  await act(async () => handleSessionError(new ApiError('', 429, 12)));
  const calls = refreshCurrentUser.mock.calls.length;
  await pass(11);
  expect(refreshCurrentUser).toHaveBeenCalledTimes(calls);
  expect(isCovered()).toBe(true);
  // The checks at 5 s and 10 s send nothing. The one at 15 s is past the wait of 12 s, and its
  // success closes the dialog.
  await pass(5);
  expect(isCovered()).toBe(false);
});
