/*
 * Reads an account's VIP status and extends it by a month on request. The query and the mutation
 * share one cache key, so the answer to an extension becomes the new status without a second
 * request. The days left are worked out from the seconds that the server reports, not from the
 * local clock.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminUserSubscription, postAdminUserSubscription } from '#core/rest/staff/adminUsers.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminSubscriptionStatus } from '#rules/records/staffPeople.ts';
import { formatFaDate } from '#ui/text/dates.ts';
import { askedOnce } from '../lists/useStaffData.ts';

const daySeconds = 86_400;

/**
 * Gives null without a running subscription. A started day counts in full: 3,600 seconds left read
 * as 1 day, 86,401 as 2.
 */
export function vipDaysLeftLabel(status: AdminSubscriptionStatus | null | undefined): string | null {
  if (!status?.active || status.remainingSeconds <= 0) return null;
  return `${Math.ceil(status.remainingSeconds / daySeconds)} روز مانده`;
}

/** The VIP subscription of a user or bot, for the dialog that edits the account. */
export function useVipSubscription(accountId: UserId) {
  const cache = useQueryClient();
  // The account id is part of the key, so one account's status is never shown for another.
  const key = ['admin-subscription', accountId];
  const query = useQuery({
    ...askedOnce,
    queryKey: key,
    queryFn: () => getAdminUserSubscription(accountId, readSessionToken()),
  });
  const adding = useMutation({
    mutationFn: () => postAdminUserSubscription(accountId, readSessionToken()),
    onSuccess: (status) => {
      cache.setQueryData(key, status);
      const end = status.expiresAt ? formatFaDate(status.expiresAt) : '—';
      showToast(`اشتراک VIP تا ${end} فعال شد`, 'success');
    },
    onError: (error) => showFailure(error, 'افزودن اشتراک ناموفق بود'),
  });
  return {
    status: query.data ?? null,
    isChecking: query.isPending,
    isAdding: adding.isPending,
    addVipMonth: () => {
      // Nothing is sent unless the staff member confirms.
      if (confirm('آیا می‌خواهید اشتراک VIP یک‌ماهه برای این حساب اضافه شود؟')) adding.mutate();
    },
  };
}

export type VipSubscription = ReturnType<typeof useVipSubscription>;
