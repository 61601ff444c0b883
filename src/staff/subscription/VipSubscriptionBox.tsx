/*
 * Shows whether an account has a running VIP subscription and offers a button to add a month. It
 * keeps no state: the status and the action come from the `useVipSubscription` result passed in by
 * the parent.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { type VipSubscription, vipDaysLeftLabel } from './useVipSubscription.ts';

interface VipSubscriptionBoxProps {
  subscription: VipSubscription;
  disabled: boolean;
}

/**
 * The parent alone decides when the button is locked; `isAdding` changes only its label. A null
 * label for the days left means no active subscription.
 */
export function VipSubscriptionBox({ subscription, disabled }: VipSubscriptionBoxProps) {
  const daysLeft = vipDaysLeftLabel(subscription.status);
  const state = daysLeft ? `فعال — ${daysLeft}` : 'اشتراک فعال ندارد';
  return (
    <div className="flex items-center justify-between gap-2 rounded-2xl bg-white/70 p-3">
      <p className="min-w-0">
        <span className="block text-xs font-bold text-ink/70">اشتراک VIP</span>
        <span className="block text-sm font-extrabold">
          {subscription.isChecking ? 'در حال بررسی...' : state}
        </span>
      </p>
      <Button3D
        text={subscription.isAdding ? '...' : 'افزودن یک‌ماهه'}
        color="blue"
        height="36px"
        className="shrink-0"
        textClassName="text-sm whitespace-nowrap"
        disabled={disabled}
        onClick={subscription.addVipMonth}
      />
    </div>
  );
}
