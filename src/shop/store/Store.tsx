/*
 * Lays out the shop page and holds the state its sections share: which dialog is open and whether
 * a gem payment is running. The two banners open dialogs, the gem cards start payments directly,
 * and the item list handles its own purchases. A payment for gems or for a subscription ends in
 * refreshGems, which loads the user again.
 */
import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { SectionBanner } from '#people/profile/SectionBanner.tsx';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { shopSubscriptionPlans } from '../subscription/plans.ts';
import { useMoneyPurchase } from '../useMoneyPurchase.ts';
import { GemPackCard } from './GemPackCard.tsx';
import { gemPacks } from './gemPacks.ts';
import { InviteBanner } from './InviteBanner.tsx';
import { ItemsForSale } from './ItemsForSale.tsx';
import { SubscriptionBanner } from './SubscriptionBanner.tsx';
import './store.css';

/**
 * The dynamic import keeps the dialog out of this module's static imports, so its code can be
 * loaded separately.
 */
const SubscriptionOffer = dialogOnDemand(() =>
  import('../subscription/SubscriptionOffer.tsx').then((module) => module.SubscriptionOffer),
);
const ReferralDialog = dialogOnDemand(() =>
  import('../referrals/ReferralDialog.tsx').then((module) => module.ReferralDialog),
);

/** After a payment the phone learns the new gems; the purchase itself has succeeded even when this fails. */
const refreshGems = () =>
  sessionStore
    .getState()
    .refreshCurrentUser()
    .catch(() => {});

/** The shop's page: subscription, gems for money, items for gems. */
export function Store() {
  // One value serves both dialogs, so they can't be open together.
  const [dialog, setDialog] = useState<'subscription' | 'invite' | null>(null);
  const closeDialog = () => setDialog(null);
  // All gem cards share this one mutation. While it is pending, every card and the subscription
  // banner are disabled.
  const gemPurchase = useMoneyPurchase({ onPaid: refreshGems });

  return (
    <div className="store">
      <SubscriptionBanner disabled={gemPurchase.isPending} onBuy={() => setDialog('subscription')} />
      <InviteBanner onClick={() => setDialog('invite')} />

      <SectionBanner text="GEMS" />
      <ul className="store-grid">
        {gemPacks.map((pack) => (
          <li key={pack.id}>
            <GemPackCard
              pack={pack}
              disabled={gemPurchase.isPending}
              onClick={() => {
                // Only the product key tells the server which pack is meant; the gem amount and
                // the price text are not sent.
                if (readSessionToken())
                  gemPurchase.mutate({ productType: 'gems', productKey: pack.productKey });
                else showToast('برای خرید ابتدا وارد شوید');
              }}
            />
          </li>
        ))}
      </ul>

      <SectionBanner text="ITEMS" />
      <ItemsForSale />

      <SubscriptionOffer
        open={dialog === 'subscription'}
        onClose={closeDialog}
        plans={shopSubscriptionPlans}
        inactiveText="بدون اشتراک"
        onPaid={refreshGems}
      />
      <ReferralDialog open={dialog === 'invite'} onClose={closeDialog} />
    </div>
  );
}
