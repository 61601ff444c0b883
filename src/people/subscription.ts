/*
 * Answers whether a subscription is active right now, not just when it was fetched. The status
 * comes from one shared query, and a shared one-second timer makes components compare its end date
 * with the server's clock again. No request is needed for the expiry to show.
 */
import { type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { getServerNow } from '#core/match/clock.ts';
import { getSubscriptionsMe } from '#core/rest/payments.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { SubscriptionStatus } from '#rules/records/shop.ts';

export function isSubscriptionActive(status: SubscriptionStatus | undefined): boolean {
  // The flag alone is not enough, because a cached answer can outlive the end date. A missing date
  // gives false, and so does an unreadable one, since comparing NaN is false.
  return Boolean(status?.active && status.expiresAt && Date.parse(status.expiresAt) > getServerNow());
}

/**
 * The timer exists exactly while this set has members.
 */
const listeners = new Set<() => void>();
let clock: ReturnType<typeof setInterval> | undefined;

/** One timer for all avatars that check whether the subscription is still active. */
function subscribeToSeconds(listener: () => void): () => void {
  listeners.add(listener);
  // The first subscriber starts the timer and later ones join it, so fifty avatars still cost one
  // interval.
  clock ??= setInterval(() => {
    for (const notify of listeners) notify();
  }, 1000);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(clock);
    // Must be reset, or `??=` would keep the dead timer's id and never start a new one.
    clock = undefined;
  };
}

/**
 * Subscribes to nothing and returns an empty cleanup, so disabled readers do not keep the timer
 * alive.
 */
const never = () => () => {};

/** The signed-in user's subscription; all readers share one cached answer. */
export function useSubscriptionStatus(
  timing: Pick<
    UseQueryOptions<SubscriptionStatus>,
    'enabled' | 'staleTime' | 'refetchInterval' | 'refetchIntervalInBackground'
  >,
): SubscriptionStatus | undefined {
  const isSignedIn = useIsSignedIn();
  const { data } = useQuery({
    ...timing,
    queryKey: ['subscription', 'me'],
    queryFn: () => getSubscriptionsMe(readSessionToken()),
    enabled: timing.enabled !== false && isSignedIn,
  });
  return data;
}

/** Whether the signed-in user has an active subscription; updates within a second of its end. */
export function useHasActiveSubscription(enabled = true): boolean {
  const isSignedIn = useIsSignedIn();
  const data = useSubscriptionStatus({ enabled, staleTime: 60_000 });
  // Read again on every tick. React compares the booleans and redraws a component just when the
  // answer flips, not each second.
  const isActive = () => enabled && isSignedIn && isSubscriptionActive(data);
  return useSyncExternalStore(enabled ? subscribeToSeconds : never, isActive, isActive);
}
