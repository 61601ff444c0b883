/*
 * Loads the referral summary while the dialog is open and hands its parts to the sections below.
 * The child components that claim a reward or submit a code invalidate the same query key, so the
 * new summary flows back down from here and they need no callbacks. Until there is data, a loading
 * note or a failure with a retry button takes its place.
 */
import { useQuery } from '@tanstack/react-query';
import { getReferralsSummary } from '#core/rest/referrals.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { ReferralSummary } from '#rules/records/shop.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { ClaimableRewards } from './ClaimableRewards.tsx';
import { InviteCodeEntry } from './InviteCodeEntry.tsx';
import { InviteeCard } from './InviteeCard.tsx';
import { OwnInviteCode } from './OwnInviteCode.tsx';
import { ReferralRewardSteps } from './ReferralRewardSteps.tsx';
import { referralFillRatio } from './referralFillRatio.ts';

export function ReferralDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const isSignedIn = useIsSignedIn();
  // Data is checked before the error: if a later reload fails, the summary already loaded stays on
  // screen. A change to this key must be repeated in ClaimableRewards and useInviteCodeEntry, or
  // their invalidation will miss it.
  const { data, error, refetch } = useQuery({
    queryKey: ['referrals', 'summary'],
    // The token is read when the request starts, not when the dialog renders, so a retry uses the
    // current one.
    queryFn: () => getReferralsSummary(readSessionToken()),
    enabled: open && isSignedIn,
  });
  return (
    <AppDialog open={open} onClose={onClose} avatarType={8} title="دعوت از دوستان">
      <p className="text-center font-extrabold text-balance">
        کد دعوتت را به دوستانت بده و با ثبت کد توسط آن‌ها جم بگیر!
      </p>
      <p className="mt-1 text-center text-sm leading-6 font-medium text-balance text-ink/70">
        برای ثبت دعوت، کد دوستت را در کادر پایین وارد کن. حروف بزرگ و کوچک انگلیسی با هم فرق دارند.
      </p>
      {data && <Summary summary={data} />}
      {!data && error && (
        <DialogFailure text="خطا در بارگذاری اطلاعات دعوت" error={error} onRetry={() => void refetch()} />
      )}
      {!data && !error && <DialogNote text="در حال بارگذاری..." />}
    </AppDialog>
  );
}

/**
 * Mounted only once data exists, so its fields need no loading state.
 */
function Summary({ summary }: { summary: ReferralSummary }) {
  const { canSubmitCode, invitedCount, inviteCode, invitees, referredBy, rewards } = summary;
  // The order of the rewards is kept, and referralFillRatio needs it ascending: for steps 1, 3, 5,
  // 10 and 2 invited players it returns 0.375.
  const thresholds = rewards.map(({ invites }) => invites);
  return (
    <div className="mt-3 flex flex-col gap-3">
      <ReferralRewardSteps
        invitedCount={invitedCount}
        rewards={rewards}
        fillRatio={referralFillRatio(invitedCount, thresholds)}
      />
      <ClaimableRewards rewards={rewards} />
      <OwnInviteCode code={inviteCode} />
      {referredBy && (
        <p className="text-center text-sm font-bold">
          دعوت‌کننده شما با آیدی <bdi>{referredBy.userId}</bdi> ثبت شده است
        </p>
      )}
      {canSubmitCode === true && <InviteCodeEntry />}
      <section>
        <h3 className="font-display text-xl">دعوت‌شده‌های شما ({invitedCount})</h3>
        {invitees.length === 0 ? (
          <p className="py-3 text-center text-sm font-bold text-ink/70">
            هنوز کسی کد دعوت شما را ثبت نکرده است.
          </p>
        ) : (
          <ul className="mt-1.5 flex flex-col gap-2">
            {invitees.map((invitee) => (
              <InviteeCard key={invitee.userId} invitee={invitee} />
            ))}
          </ul>
        )}
      </section>
    </div>
  );
}
