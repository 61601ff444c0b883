/*
 * Holds the typed code and sends it to the server. A success clears the field and reloads the
 * referral summary; a failure becomes either a message or a timed lock, which an interval counts
 * down and lifts.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { postReferralsCode } from '#core/rest/referrals.ts';
import { readSessionToken } from '#core/session/store.ts';

/** State of the field for a friend's code, which the server locks for a while after too many wrong codes. */
export function useInviteCodeEntry() {
  const cache = useQueryClient();
  const [code, setCode] = useState('');
  const [error, setError] = useState<string | null>(null);
  // End of the lock in clock milliseconds; null means unlocked.
  const [lockedUntil, setLockedUntil] = useState<number | null>(null);
  const [secondsLeft, setSecondsLeft] = useState(0);

  useEffect(() => {
    if (lockedUntil === null) return;
    // The rest is computed anew from the clock at each tick, so late ticks add no drift. It rounds
    // up: 1200 ms left shows 2, and 0 is reached only when the lock is over.
    const countdown = setInterval(() => {
      const left = Math.max(0, Math.ceil((lockedUntil - Date.now()) / 1000));
      setSecondsLeft(left);
      if (left > 0) return;
      setLockedUntil(null);
      setError(null);
    }, 250);
    return () => clearInterval(countdown);
  }, [lockedUntil]);

  const submission = useMutation({
    mutationFn: (typed: string) => postReferralsCode(readSessionToken(), typed),
    onSuccess: ({ referredBy }) => {
      setCode('');
      setError(null);
      showToast(`دعوت‌کننده شما با آیدی ${referredBy.userId} ثبت شد`, 'success');
      void cache.invalidateQueries({ queryKey: ['referrals', 'summary'] });
    },
    onError: (failure) => {
      // Failures without a waiting time count as 0 and show a message instead of locking.
      const retryAfter = failure instanceof ApiError ? (failure.retryAfter ?? 0) : 0;
      if (retryAfter > 0) {
        setLockedUntil(Date.now() + retryAfter * 1000);
        // Set at once, since the first tick comes 250 ms later.
        setSecondsLeft(retryAfter);
      } else setError(messageOf(failure, 'ثبت کد دعوت ناموفق بود'));
    },
  });

  const isLocked = lockedUntil !== null;
  const submit = () => {
    if (isLocked || submission.isPending) return;
    const typed = code.trim();
    setError(typed ? null : 'کد دعوت را وارد کنید');
    if (typed) submission.mutate(typed);
  };
  return { code, setCode, error, isLocked, secondsLeft, isPending: submission.isPending, submit };
}
