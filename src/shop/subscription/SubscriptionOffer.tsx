import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { getServerNow } from '#core/match/clock.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast, type ToastType } from '#core/messages/toastStore.ts';
import { getSubscriptionsMe } from '#core/rest/payments.ts';
import { sessionStore } from '#core/session/store.ts';
import { isSubscriptionActive } from '#people/subscription.ts';
import type { Layer } from '#ui/layers.ts';
import { startPurchase } from '../startPurchase.ts';
import { type SubscriptionPlan, subscriptionPlans } from './plans.ts';
import { SubscriptionDialog } from './SubscriptionDialog.tsx';

interface SubscriptionOfferProps {
  open: boolean;
  onClose: () => void;
  layer?: Layer;
  paidText?: string;
  /** Type of the toast about a payment that is not complete yet. */
  pendingToast?: ToastType;
  onPaid?: () => void;
}

/** Dialog that sells a subscription, including the payment. */
export function SubscriptionOffer({
  open,
  onClose,
  layer,
  paidText = 'پرداخت با موفقیت انجام شد',
  pendingToast,
  onPaid,
}: SubscriptionOfferProps) {
  const token = useStore(sessionStore, (session) => session.token);
  const cache = useQueryClient();
  const { data } = useQuery({
    queryKey: ['subscription', 'me'],
    queryFn: () => getSubscriptionsMe(token ?? ''),
    enabled: open && token !== null,
  });
  const [now, setNow] = useState(getServerNow);
  useEffect(() => {
    if (!open) return;
    const clock = setInterval(() => setNow(getServerNow()), 1000);
    return () => clearInterval(clock);
  }, [open]);

  const purchase = useMutation({
    mutationFn: async ({ days, productKey = `sub_${days}` }: SubscriptionPlan) => {
      if (!token) throw new Error('برای خرید اشتراک ابتدا وارد شوید');
      return startPurchase(token, 'subscription', productKey);
    },
    onSuccess: async (outcome) => {
      if ('redirected' in outcome) return;
      if (outcome.status !== 'paid') {
        showToast(outcome.message || 'پرداخت در حال بررسی است', pendingToast);
        return;
      }
      await cache.invalidateQueries({ queryKey: ['subscription', 'me'] });
      onPaid?.();
      showToast(outcome.message || paidText, 'success');
    },
    onError: (error) => showFailure(error, 'خطا در اتصال به درگاه پرداخت'),
  });

  const isActive = isSubscriptionActive(data);
  const remainingMs = isActive && data?.expiresAt ? Date.parse(data.expiresAt) - now : 0;
  return (
    <SubscriptionDialog
      open={open}
      onClose={onClose}
      layer={layer}
      status={isActive ? 'فعال' : 'غیرفعال'}
      remainingSeconds={Math.floor(remainingMs / 1000)}
      plans={subscriptionPlans}
      isPurchasing={purchase.isPending}
      onPurchase={(plan) => purchase.mutate(plan)}
    />
  );
}
