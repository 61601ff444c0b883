// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, test, vi } from 'vitest';
import { sessionStore } from '#core/session/store.ts';
import type { SubscriptionStatus } from '#rules/records/shop.ts';
import { SubscriptionBanner } from './SubscriptionBanner.tsx';

/**
 * Calls of vi.mock are moved above the imports, so a function that their factories use has to be
 * created with vi.hoisted.
 */
const { ask } = vi.hoisted(() => ({ ask: vi.fn() }));
vi.mock('#core/rest/payments.ts', () => ({ getSubscriptionsMe: ask }));
vi.mock('#ui/buttons/clickSound.ts', () => ({ playClickSound: () => {} }));

/** React renders at the end of each `act`. */
async function pass(seconds: number) {
  // One act for each second lets React render between the ticks. A single long step would run all
  // the timers before the component could react to them.
  for (let second = 0; second < seconds; second += 1) await act(() => vi.advanceTimersByTimeAsync(1000));
}

test('the server is asked when the shop opens and when the time has run out', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  sessionStore.setState({ status: 'authenticated', token: 'token' });
  // The subscription lasts 600 seconds. After 60 seconds elsewhere and 500 in the shop, 40 are
  // left, which is the countdown expected below.
  const endsAt = Date.now() + 600_000;
  const expiresAt = new Date(endsAt).toISOString();
  // This answer stays active for 1.5 seconds after the end, so the banner has to ask more than
  // once before it learns of the expiry.
  ask.mockImplementation(async (): Promise<SubscriptionStatus> => {
    // The server's clock is a little behind.
    return { active: Date.now() - 1500 < endsAt, expiresAt };
  });
  const router = createMemoryRouter(
    [{ path: '*', element: <SubscriptionBanner disabled={false} onBuy={() => {}} /> }],
    { initialEntries: ['/games'] },
  );
  const root = createRoot(document.body);
  const cache = new QueryClient();
  await act(async () =>
    root.render(
      <QueryClientProvider client={cache}>
        <RouterProvider router={router} />
      </QueryClientProvider>,
    ),
  );
  await pass(60);
  // The banner is mounted on this route too, but its query must stay idle there.
  expect(ask).not.toHaveBeenCalled();

  await act(() => router.navigate('/shop'));
  await pass(500);
  expect(ask).toHaveBeenCalledTimes(1);
  expect(document.body.textContent).toContain('اشتراک دارید');
  expect(document.body.textContent).toContain('00:00:40');

  await pass(50);
  expect(document.body.textContent).toContain('اشتراک ندارید');
  const { length } = ask.mock.calls;
  // A few repeated requests around the end are fine; the limit would catch polling that goes on
  // after the inactive answer.
  expect(length).toBeLessThan(5);
  await pass(60);
  expect(ask).toHaveBeenCalledTimes(length);

  await act(() => router.navigate('/games'));
  // Coming back to the shop enables the query again, which must cost exactly one more request.
  await act(() => router.navigate('/shop'));
  expect(ask).toHaveBeenCalledTimes(length + 1);
  act(() => root.unmount());
  vi.useRealTimers();
});
