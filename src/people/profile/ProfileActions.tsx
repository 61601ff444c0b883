/*
 * Decides which buttons a viewer gets for another player's profile. The friend request is sent
 * from here with its own mutation, while gifts, reports and withdrawals are handed to the parent
 * through callbacks. All buttons are disabled for a signed-out viewer.
 */
import { useMutation } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postFriendsRequests } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { mediaUrl } from '#media/mediaUrl.ts';
import type { PublicProfile } from '#rules/records/account.ts';
import { isSupportContact } from '../presence.ts';
import { ProfileAction } from './ProfileAction.tsx';

const friendIconUrl = mediaUrl('src/assets/kit/friend-add.svg');
const giftIconUrl = mediaUrl('src/assets/kit/gift.svg');
const reportIconUrl = mediaUrl('src/assets/kit/flag.svg');

interface ProfileActionsProps {
  profile: PublicProfile;
  /** Undefined until the viewer's friends are loaded. */
  isFriend: boolean | undefined;
  /**
   * Turns the report button into its withdrawal and makes the gift button answer with an error
   * toast instead of calling `onGift`.
   */
  isReported: boolean;
  onGift: () => void;
  onReport: () => void;
  onWithdraw: () => void;
}

/** Buttons for what a player can do with another player. */
export function ProfileActions({
  profile,
  isFriend,
  isReported,
  onGift,
  onReport,
  onWithdraw,
}: ProfileActionsProps) {
  const isSignedIn = useIsSignedIn();
  // Hides both the friend and the gift button; reporting stays available.
  const isSupport = isSupportContact(profile);
  const request = useMutation({
    // The token is read when the request starts, not at render, so a token renewed in between is
    // the one sent.
    mutationFn: () => postFriendsRequests(readSessionToken(), { receiverId: profile.id }),
    onSuccess: () => showToast('درخواست دوستی ارسال شد.', 'success'),
    onError: (error) => showFailure(error, 'ارسال درخواست دوستی ناموفق بود.'),
  });
  // Serves as the accessible name, and as the tooltip while signed in.
  const requestText = request.isSuccess ? 'اعلان برای این کاربر ارسال شد.' : 'ارسال درخواست دوستی';

  // While `isFriend` is undefined, both `isFriend === false` and `isFriend` fail, so the row
  // starts with just the report button and no wrong button flashes up. After a successful request
  // the friend button stays visible but disabled, which prevents a second request from the same
  // mounted row.
  return (
    <div className="flex shrink-0 gap-1.5">
      {isFriend === false && !isSupport && (
        <ProfileAction
          icon={friendIconUrl}
          color="green"
          label={request.isPending ? '...' : request.isSuccess ? 'ارسال شد' : 'درخواست دوستی'}
          description={requestText}
          tooltip={isSignedIn ? requestText : 'برای ارسال درخواست باید وارد حساب شوی.'}
          disabled={!isSignedIn || request.isPending || request.isSuccess}
          onClick={() => request.mutate()}
        />
      )}
      {isFriend && !isSupport && (
        <ProfileAction
          icon={giftIconUrl}
          color="yellow"
          label="هدیه دادن"
          description="هدیه دادن آیتم"
          tooltip="هدیه آیتم"
          disabled={!isSignedIn}
          onClick={() =>
            isReported ? showToast('به‌خاطر ریپورت نمی‌توانید آیتم هدیه بدهید.', 'error') : onGift()
          }
        />
      )}
      <ProfileAction
        icon={reportIconUrl}
        color="red"
        label={isReported ? 'لغو گزارش' : 'گزارش'}
        description={isReported ? 'لغو گزارش کاربر' : 'گزارش کاربر'}
        tooltip={isReported ? 'لغو ریپورت' : 'گزارش کاربر'}
        disabled={!isSignedIn}
        onClick={isReported ? onWithdraw : onReport}
      />
    </div>
  );
}
