/*
 * Shows a player's profile in a bottom sheet and leads on to the gift, report and withdrawal
 * dialogs. The profile, the viewer's reports and the friends list are loaded while the sheet is
 * open, and together they decide which actions appear. An action first stores its target in this
 * component's state and then closes the sheet. The dialogs are drawn beside the sheet and read
 * that state, so they do not depend on the sheet staying open.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { getFriends } from '#core/rest/friends.ts';
import { getReportsMine } from '#core/rest/reports.ts';
import { getUserProfile } from '#core/rest/users.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { UserId, UserReference } from '#rules/records/ids.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';
import { displayNameOf } from '../names.ts';
import { BotSignInButton } from './BotSignInButton.tsx';
import { GiftItemDialog } from './GiftItemDialog.tsx';
import { ProfileActions } from './ProfileActions.tsx';
import { ProfileContent } from './ProfileContent.tsx';
import { ProfileLoadingView } from './ProfileLoadingView.tsx';
import { ReportDialog } from './ReportDialog.tsx';
import { WithdrawReportDialog } from './WithdrawReportDialog.tsx';

interface PlayerProfileSheetProps {
  isOpen: boolean;
  userId?: UserReference;
  onClose: () => void;
}

/**
 * For a minute, reopening a sheet uses the cached answers without a new request, unless they have
 * been invalidated.
 */
const staleTime = 60_000;

/** Keep it mounted while it is closed: its report and gift dialogs open when the sheet closes. */
export function PlayerProfileSheet({ isOpen, userId, onClose }: PlayerProfileSheetProps) {
  const cache = useQueryClient();
  const isSignedIn = useIsSignedIn();
  const viewerId = useStore(sessionStore, (state) => state.user?.id);
  const viewerRole = useStore(sessionStore, (state) => state.user?.role);
  // An id opens the matching dialog and null closes it. It is a copy, so the dialog keeps its
  // target if the sheet's userId changes.
  const [reportTarget, setReportTarget] = useState<UserId | null>(null);
  const [withdrawTarget, setWithdrawTarget] = useState<UserId | null>(null);
  const [giftReceiver, setGiftReceiver] = useState<{ id: UserId; name: string } | null>(null);
  // Kept apart from the receiver, so closing the gift dialog leaves it mounted with its name still
  // in place.
  const [isGiftOpen, setIsGiftOpen] = useState(false);

  // The empty string only satisfies the types, because the query is disabled without a userId.
  const profileQuery = useQuery({
    queryKey: ['profile', userId ?? ''],
    queryFn: () => getUserProfile(readSessionToken(), userId ?? ''),
    enabled: isOpen && isSignedIn && Boolean(userId),
    staleTime,
  });
  const reports = useQuery({
    queryKey: ['reports', 'mine'],
    queryFn: () => getReportsMine(readSessionToken()),
    enabled: isOpen && isSignedIn,
    staleTime,
  });
  // Stays enabled while the gift dialog is open: a sent gift invalidates the friends list, and a
  // disabled query would not be refetched.
  const friends = useQuery({
    queryKey: ['friends'],
    queryFn: () => getFriends(readSessionToken()),
    enabled: (isOpen || isGiftOpen) && isSignedIn,
    staleTime,
  });

  const profile = profileQuery.data;
  // The reference may not equal the viewer's id even for his own profile, so the loaded profile's
  // id is compared too. Without a signed-in viewer nothing counts as own.
  const isOwn = viewerId !== undefined && (userId === viewerId || profile?.id === viewerId);
  useEffect(() => {
    // The viewer's own profile is fetched again on each opening despite staleTime; cached data
    // stays visible meanwhile.
    if (isOpen && isOwn) void cache.invalidateQueries({ queryKey: ['profile', userId] });
  }, [cache, isOpen, isOwn, userId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a gift is meant for the player whose sheet it began on.
  useEffect(() => setIsGiftOpen(false), [userId]);

  /** Closes the sheet and opens one of its dialogs. */
  const goOn = (open: () => void) => () => {
    // The target is taken from the profile on display before the parent is told to close the
    // sheet.
    open();
    onClose();
  };
  const drawContent = () => {
    if (!userId) return <FailureBox text="شناسه کاربر برای نمایش پروفایل پیدا نشد." />;
    // Only a first load shows the loading view. During a background refetch the profile already
    // there stays on screen.
    if (profileQuery.isFetching && !profile) return <ProfileLoadingView />;
    if (!profile) {
      return (
        <FailureBox text="اطلاعات پروفایل دریافت نشد.">
          <Button3D color="blue" text="تلاش مجدد" onClick={() => void profileQuery.refetch()} />
        </FailureBox>
      );
    }
    // The key gives each player a fresh ProfileContent, so local state does not carry over from
    // one profile to the next. Until their lists arrive, isFriend is undefined, meaning not yet
    // known, whereas isReported falls back to false.
    return (
      <ProfileContent
        key={profile.id}
        profile={profile}
        profileKey={userId}
        isOwn={isOwn}
        actions={
          !isOwn && (
            <ProfileActions
              profile={profile}
              isFriend={friends.data?.some(
                (friend) => friend.id === profile.id || friend.userId === profile.userId,
              )}
              isReported={reports.data?.reportedUserIds.includes(profile.id) ?? false}
              onGift={goOn(() => {
                // The id and name are copied together, so the gift dialog can go on showing them
                // after the sheet has closed.
                setGiftReceiver({ id: profile.id, name: displayNameOf(profile) });
                setIsGiftOpen(true);
              })}
              onReport={goOn(() => setReportTarget(profile.id))}
              onWithdraw={goOn(() => setWithdrawTarget(profile.id))}
            />
          )
        }
      >
        {profile.role === 'bot' && isStaffRole(viewerRole) && !isOwn && (
          <BotSignInButton botId={profile.id} onSignedIn={onClose} />
        )}
      </ProfileContent>
    );
  };

  return (
    <>
      <BottomSheet isOpen={isOpen} onClose={onClose} title="Profile" contentBackground="image">
        {drawContent()}
      </BottomSheet>
      <ReportDialog targetId={reportTarget} onClose={() => setReportTarget(null)} />
      <WithdrawReportDialog targetId={withdrawTarget} onClose={() => setWithdrawTarget(null)} />
      {giftReceiver && (
        <GiftItemDialog
          open={isGiftOpen}
          receiverId={giftReceiver.id}
          receiverName={giftReceiver.name}
          onClose={() => setIsGiftOpen(false)}
        />
      )}
    </>
  );
}

/**
 * The alert role lets screen readers announce the failure when it appears. The children leave room
 * for a retry button, which a missing userId does without because there is nothing to load.
 */
function FailureBox({ text, children }: { text: string; children?: ReactNode }) {
  return (
    <div className="flex flex-col items-center gap-4 py-10 text-center font-bold" role="alert">
      <p>{text}</p>
      {children}
    </div>
  );
}
