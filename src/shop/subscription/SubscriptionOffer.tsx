/*
 * Combines the subscription status, the server-based clock and the money purchase into the props
 * of SubscriptionDialog. A chosen plan becomes a product key for the payment, whose pending state
 * then locks the dialog. Callers adapt the plans, the texts and what follows a payment through
 * optional props.
 */
import { useServerNow } from '#core/match/useServerNow.ts';
import { showToast, type ToastType } from '#core/messages/toastStore.ts';
import { readSessionToken } from '#core/session/store.ts';
import { isSubscriptionActive, useSubscriptionStatus } from '#people/subscription.ts';
import type { Layer } from '#ui/layers.ts';
import { useMoneyPurchase } from '../useMoneyPurchase.ts';
import { type SubscriptionPlan, subscriptionPlans } from './plans.ts';
import { SubscriptionDialog } from './SubscriptionDialog.tsx';

interface SubscriptionOfferProps {
  open: boolean;
  onClose: () => void;
  layer?: Layer;
  plans?: readonly SubscriptionPlan[];
  /** Status of a player without a subscription. */
  inactiveText?: string;
  /** Also shows the time left of a subscription that is not active. */
  showsInactiveTime?: boolean;
  paidText?: string;
  /** Type of the toast about a payment that is not complete yet. */
  pendingToast?: ToastType;
  onPaid?: () => void | Promise<void>;
}

/** Dialog that sells a subscription, including the payment. */
export function SubscriptionOffer({
  open,
  onClose,
  layer,
  plans = subscriptionPlans,
  inactiveText = 'غیرفعال',
  showsInactiveTime = false,
  paidText,
  pendingToast,
  onPaid,
}: SubscriptionOfferProps) {
  // Enabled only while open, because callers keep this component mounted with open set to false.
  const subscription = useSubscriptionStatus({ enabled: open });
  const now = useServerNow(open);
  const purchase = useMoneyPurchase({ paidText, pendingToast, onPaid });
  // A plan without a product key of its own gets one from its length: 30 days become sub_30.
  const buy = ({ days, productKey = `sub_${days}` }: SubscriptionPlan) => {
    if (readSessionToken()) purchase.mutate({ productType: 'subscription', productKey });
    else showToast('برای خرید اشتراک ابتدا وارد شوید');
  };

  const isActive = isSubscriptionActive(subscription);
  const hasTime = isActive || showsInactiveTime;
  // Stays 0 without an end date, and for an inactive subscription unless the caller wants its time
  // shown. Milliseconds are rounded down below, so 90,500 become 90 seconds.
  const remainingMs = hasTime && subscription?.expiresAt ? Date.parse(subscription.expiresAt) - now : 0;
  return (
    <SubscriptionDialog
      open={open}
      onClose={onClose}
      layer={layer}
      status={isActive ? 'فعال' : inactiveText}
      remainingSeconds={Math.floor(remainingMs / 1000)}
      plans={plans}
      isPurchasing={purchase.isPending}
      onPurchase={buy}
    />
  );
}
