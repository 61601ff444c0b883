/*
 * Lists the rewards that are unlocked but not yet claimed, each with a button that claims it. A
 * click sends the reward's invite count to the server; the answer updates the gem count in the
 * session and makes the referral summary load again, which brings new rewards in through the
 * props. Nothing is removed from the list locally.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postReferralsClaim } from '#core/rest/referrals.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { ReferralReward } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

export function ClaimableRewards({ rewards }: { rewards: readonly ReferralReward[] }) {
  const cache = useQueryClient();
  // One mutation serves all rows, so while one claim runs the buttons of the others are disabled
  // too.
  const claim = useMutation({
    mutationFn: (invites: number) => postReferralsClaim(readSessionToken(), invites),
    onSuccess: ({ gemsAwarded, newGemCount }) => {
      // The server's total replaces the stored one instead of being added to it, so a stale local
      // count corrects itself.
      sessionStore.getState().updateUser({ gem: newGemCount });
      showToast(`${gemsAwarded} جم به حساب شما اضافه شد`, 'success');
      // Awaited, so that the button stays disabled until the claimed reward has left the list.
      return cache.invalidateQueries({ queryKey: ['referrals', 'summary'] });
    },
    onError: (error) => showFailure(error, 'دریافت جایزه ناموفق بود'),
  });
  // With nothing to claim the component renders nothing, not even an empty list.
  const claimable = rewards.filter(({ claimed, unlocked }) => unlocked && !claimed);
  if (claimable.length === 0) return null;
  return (
    <ul className="flex flex-col gap-2">
      {claimable.map(({ gems, invites }) => (
        <li
          key={invites}
          className="flex items-center gap-2 rounded-2xl bg-[#ffe08a] py-2 ps-3.5 pe-2.5 shadow-[inset_0_-3px_0_#eeb93a]"
        >
          <span className="min-w-0 flex-1 text-sm leading-5 font-extrabold">
            جایزه {invites} نفر آماده است
          </span>
          <SpriteIcon name="gem" size={24} />
          <span className="font-display text-xl">{gems}</span>
          <Button3D
            text="دریافت"
            color="green"
            height="38px"
            disabled={claim.isPending}
            onClick={() => claim.mutate(invites)}
          />
        </li>
      ))}
    </ul>
  );
}
