/*
 * Runs a purchase as a mutation and turns its outcome into a toast: a redirect stays silent, an
 * unpaid outcome shows its message, and a paid one refreshes the cached subscription before
 * success is reported.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast, type ToastType } from '#core/messages/toastStore.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { ProductChoice } from '#rules/records/shop.ts';
import { startPurchase } from './startPurchase.ts';

interface MoneyPurchaseOptions {
  paidText?: string;
  /** Type of the toast about a payment that is not complete yet. */
  pendingToast?: ToastType;
  onPaid?: () => void | Promise<void>;
}

/** A purchase with money; tells the player how it ended. */
export function useMoneyPurchase({
  paidText = 'پرداخت با موفقیت انجام شد',
  pendingToast,
  onPaid,
}: MoneyPurchaseOptions) {
  const cache = useQueryClient();
  return useMutation({
    mutationFn: ({ productType, productKey }: ProductChoice) =>
      startPurchase(readSessionToken(), productType, productKey),
    onSuccess: async (outcome) => {
      // A redirected outcome has no status to read, so it must leave before the next check.
      if ('redirected' in outcome) return;
      if (outcome.status !== 'paid') {
        showToast(outcome.message || 'پرداخت در حال بررسی است', pendingToast);
        return;
      }
      // Awaited, so that onPaid and the toast come after the active subscription queries have
      // refetched.
      await cache.invalidateQueries({ queryKey: ['subscription', 'me'] });
      await onPaid?.();
      showToast(outcome.message || paidText, 'success');
    },
    onError: (error) => showFailure(error, 'خطا در اتصال به درگاه پرداخت'),
  });
}
