/*
 * Connects the daily limit store to two dialogs, of which at most one is open because the store
 * holds a single dialog value. The notice about the limit can lead on to the subscription offer
 * through openSubscription. Both dialogs need a signed-in user and close through the same store
 * action, which a completed payment calls as well.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { dailyLimitDialogStore } from '#core/rest/dailyLimit.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { dialogOnDemand } from '#ui/onDemand.tsx';

const SubscriptionOffer = dialogOnDemand(() =>
  import('./SubscriptionOffer.tsx').then((module) => module.SubscriptionOffer),
);

/** Says whose free matches are used up for today. Offers a subscription when they are the user's own. */
export function DailyLimitDialogs() {
  const isSignedIn = useIsSignedIn();
  // Selecting only the id keeps other changes to the user, such as a new gem count, from running
  // the effect below and closing an open dialog.
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  // When othersLimit is set, it replaces the standard text, and the button for a subscription is
  // left out.
  const { dialog, othersLimit, openSubscription, close } = useStore(dailyLimitDialogStore);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has a quota of their own
  useEffect(close, [userId]);

  return (
    <>
      <AppDialog
        open={isSignedIn && dialog === 'limit'}
        onClose={close}
        isUnasked
        avatarType={6}
        title={othersLimit ? 'سهمیه امروز تموم شد' : 'سهمیه امروزت تموم شد'}
        layer="topDialog"
      >
        <p className="py-3 text-center text-lg leading-8 font-bold text-balance">
          {othersLimit ?? 'اگه می‌خوای امروز بیشتر بازی کنی، اشتراک تهیه کن و بدون محدودیت به بازی ادامه بده!'}
        </p>
        {!othersLimit && (
          <Button3D text="تهیه اشتراک" color="green" width="100%" onClick={openSubscription} />
        )}
      </AppDialog>
      <SubscriptionOffer
        open={isSignedIn && dialog === 'subscription'}
        onClose={close}
        onPaid={close}
        layer="topDialog"
        showsInactiveTime
        paidText="اشتراک شما فعال شد؛ می‌تونی به بازی ادامه بدی!"
        pendingToast="info"
      />
    </>
  );
}
