/*
 * Loads the remaining credit on request and tracks loading, failure and a waiting period after the
 * server answers 429. State drives what is rendered, while two refs guard load itself, since a
 * caller may hold a load function from an earlier render. A refused request sets both the ref and
 * the state; a timer later clears only the state, and the ref simply expires as the clock passes
 * it.
 */
import { useEffect, useRef, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { getAdminAiSettingsCredit } from '#core/rest/staff/adminBots.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { AiCredit } from '#rules/records/staffContent.ts';
import { faNumberFormat } from '#ui/text/format.ts';

const usualWaitSeconds = 60;

/** Money left at the gateway. One request runs at a time, and none while the gateway refuses them. */
export function useAiCredit() {
  const [credit, setCredit] = useState<AiCredit | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isLoading, setLoading] = useState(false);
  const [blockedUntil, setBlockedUntil] = useState(0);
  const isInFlight = useRef(false);
  /** The state above, as requests read it that were asked for before the last render. */
  const waitsUntil = useRef(0);

  useEffect(() => {
    if (blockedUntil === 0) return;
    // The delay is clamped at zero in case the deadline has passed before the effect runs.
    // Resetting to 0 makes isBlocked false, and the cleanup drops the old timer when the deadline
    // changes or the component unmounts.
    const timer = setTimeout(() => setBlockedUntil(0), Math.max(0, blockedUntil - Date.now()));
    return () => clearTimeout(timer);
  }, [blockedUntil]);

  const load = async (token = readSessionToken()) => {
    // A call made too early returns silently, leaving credit and error as they are.
    if (isInFlight.current || Date.now() < waitsUntil.current) return;
    isInFlight.current = true;
    setLoading(true);
    setError(null);
    try {
      setCredit(await getAdminAiSettingsCredit(token));
    } catch (failure) {
      if (failure instanceof ApiError && failure.statusCode === 429) {
        // At least one second is waited, so a retryAfter of 0 becomes 1, and a missing one becomes
        // 60. Credit loaded earlier stays visible in this branch, unlike after other failures.
        const wait = Math.max(1, failure.retryAfter ?? usualWaitSeconds);
        waitsUntil.current = Date.now() + wait * 1000;
        setBlockedUntil(waitsUntil.current);
        setError(
          `AvalAI موقتاً درخواست‌های موجودی را محدود کرده است. پس از ${faNumberFormat.format(wait)} ثانیه دوباره امتحان کن.`,
        );
      } else {
        setCredit(null);
        setError(messageOf(failure, 'دریافت اعتبار AvalAI ناموفق بود'));
      }
    }
    // Reached after success and after a handled failure alike; if the flag stayed set, later loads
    // would return at once.
    isInFlight.current = false;
    setLoading(false);
  };

  return { credit, error, isLoading, isBlocked: blockedUntil !== 0, load };
}

export type AiCreditState = ReturnType<typeof useAiCredit>;
