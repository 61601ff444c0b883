/*
 * Stands before a room whose game needs a subscription, with two dialogs of which one is open at a
 * time. The first explains the need and leads to the offer. Closing either one leaves the room
 * page, and a payment enters the room with the same page object.
 */
import { useState } from 'react';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { enterRoom, leaveWithoutSubscription } from './lobbyCommands.ts';
import type { LobbyPage } from './lobbyPage.ts';

/**
 * The import sits inside a function, so the shop's code is not loaded along with the lobby.
 */
const SubscriptionOffer = dialogOnDemand(() =>
  import('#shop/subscription/SubscriptionOffer.tsx').then((module) => module.SubscriptionOffer),
);

/** Tells the user that this game needs a subscription. He buys one and enters, or goes to the other games. */
export function SubscriptionNeeded({ page }: { page: LobbyPage }) {
  // Nothing sets this back to false: closing the offer leaves and does not return to the first
  // dialog.
  const [isOffered, setIsOffered] = useState(false);
  const leave = () => leaveWithoutSubscription(page);
  return (
    <>
      <AppDialog open={!isOffered} onClose={leave} avatarType={5} title="ورود به اتاق">
        <p className="py-3 text-center text-lg leading-8 font-bold text-balance">
          برای ورود به این بازی باید اشتراک فعال داشته باشید
        </p>
        <Button3D text="تهیه اشتراک" color="green" width="100%" onClick={() => setIsOffered(true)} />
      </AppDialog>
      <SubscriptionOffer open={isOffered} onClose={leave} onPaid={() => enterRoom(page)} />
    </>
  );
}
