/*
 * Presents the subscription offer: the status, the time left, the benefits and a row with a buy
 * button for each plan. It works from its props alone and neither loads the status nor pays. A
 * press hands the chosen plan to onPurchase, and the owner reports the running payment back
 * through isPurchasing.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { Layer } from '#ui/layers.ts';
import { BarPanel } from '#ui/panels/BarPanel.tsx';
import { type SubscriptionPlan, splitDuration, vipBenefits } from './plans.ts';
import './subscription.css';

interface SubscriptionDialogProps {
  open: boolean;
  onClose: () => void;
  /** "فعال" is shown as good, any other text as bad. */
  status: string;
  /**
   * Counts as 0 when left out.
   */
  remainingSeconds?: number;
  /**
   * Rendered in the given order; the ids are React keys and must be unique.
   */
  plans: readonly SubscriptionPlan[];
  /**
   * Disables the button of every plan and keeps the dialog from being dismissed until the payment
   * has settled.
   */
  isPurchasing?: boolean;
  layer?: Layer;
  onPurchase: (plan: SubscriptionPlan) => void;
}

export function SubscriptionDialog({
  open,
  onClose,
  status,
  remainingSeconds = 0,
  plans,
  isPurchasing = false,
  layer,
  onPurchase,
}: SubscriptionDialogProps) {
  // There is no box for seconds: 3725 appears as 00 days, 01 hours and 02 minutes, and the
  // remaining 5 seconds are dropped.
  const { days, hours, minutes } = splitDuration(remainingSeconds);
  // The first benefit appears twice, as the headline and again in the full list, so reordering the
  // benefits changes the headline too. Their texts are the React keys, so no two may be equal.
  return (
    <AppDialog
      open={open}
      onClose={onClose}
      dismissible={!isPurchasing}
      avatarType={5}
      title="اشتراک ویژه"
      layer={layer}
    >
      <div className="subscription-offer">
        <h3 className="text-center font-display text-xl leading-6">{vipBenefits[0]}</h3>
        <div className="flex items-center justify-between gap-2">
          <p className="text-sm leading-5 font-bold">
            وضعیت:{' '}
            <span className={joinClasses('block', status === 'فعال' ? 'text-[#2c8a1f]' : 'text-ember')}>
              {status}
            </span>
          </p>
          <div>
            <p className="text-center text-xs leading-4 font-bold text-ink/70">زمان باقی‌مانده</p>
            <div dir="ltr" className="flex gap-1.5">
              <CountdownBox value={days} label="روز" />
              <CountdownBox value={hours} label="ساعت" />
              <CountdownBox value={minutes} label="دقیقه" />
            </div>
          </div>
        </div>
        <h4 className="font-display text-lg leading-5.5">مزایای خرید اشتراک VIP</h4>
        <ul className="benefits">
          {vipBenefits.map((benefit) => (
            <li key={benefit}>{benefit}</li>
          ))}
        </ul>
        {plans.map((plan) => (
          <BarPanel key={plan.id} height={56}>
            <span className="flex w-full items-center justify-between gap-2 px-3">
              <span className="font-extrabold">اشتراک {plan.days} روزه</span>
              <Button3D
                text={plan.price}
                color="yellow"
                height="36px"
                disabled={isPurchasing}
                onClick={() => onPurchase(plan)}
              />
            </span>
          </BarPanel>
        ))}
      </div>
    </AppDialog>
  );
}

/**
 * Padding only fills up to two digits and never cuts: 5 becomes 05, while 120 stays as it is.
 */
function CountdownBox({ value, label }: { value: number; label: string }) {
  return (
    <span className="w-14 rounded-xl bg-white/75 py-[calc(var(--gap)/3)] text-center shadow-[inset_0_-2px_0_rgb(160_110_40/14%)]">
      <span className="block font-display text-xl leading-5">{String(value).padStart(2, '0')}</span>
      <span className="block text-[11px] leading-3.5 font-bold text-ink/70">{label}</span>
    </span>
  );
}
