/*
 * Draws a user's picture with a frame over it and, where a press has an effect, makes it a button.
 * The picture comes from one hook and the worn frame from another, which chooses between the
 * session's own data and the data fetched for other users. The resulting frame id decides both the
 * overlay and how far the picture is inset. A press calls the caller's handler or else opens the
 * profile sheet.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import type { UserReference } from '#rules/records/ids.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { PlayerProfileSheet } from '../profileOnDemand.ts';
import { useHasActiveSubscription } from '../subscription.ts';
import { AvatarFrameOverlay } from './AvatarFrameOverlay.tsx';
import { type AvatarFrameId, resolveAvatarFrameId } from './avatarFrames.ts';
import { useAvatarPicture } from './avatarPicture.ts';
import { useAvatarFrameInventory, useUserAppearance } from './userAppearance.ts';

/** Paddings and corner radii match the plain frames. */
const sizes = {
  sm: { box: 'size-11', margin: '0.25rem', radius: '13px', spinner: 'size-4' },
  md: { box: 'size-14', margin: '0.45rem', radius: '16px', spinner: 'size-5' },
  lg: { box: 'size-20', margin: '0.45rem', radius: '16px', spinner: 'size-6' },
  xl: { box: 'size-24', margin: '0.45rem', radius: '1rem', spinner: 'size-7' },
} as const;

export interface UserAvatarProps {
  /** A user's `avatarUrl` field: comma-joined URLs, of which the first is shown. */
  avatarUrl?: string | null;
  alt?: string;
  size?: keyof typeof sizes;
  /** Called instead of opening the user's profile. */
  onClick?: () => void;
  /**
   * Without this and without `onClick` there is nothing to open, and the avatar is not a button.
   */
  userId?: UserReference;
  className?: string;
  /** A new picture is being uploaded. */
  isLoading?: boolean;
  /** Spares the request when the caller knows it. */
  hasSubscription?: boolean;
  /** Shown instead of the frame that the user wears. */
  frameId?: AvatarFrameId;
  /**
   * When false, the avatar is a plain span even if `onClick` or `userId` is given.
   */
  interactive?: boolean;
}

/** The frame that the user wears; for the signed-in user from the session's own data. */
function useFrameId(userId: UserReference | undefined, knownSubscription: boolean | undefined) {
  // The reference may match either id of the signed-in user. The check for undefined comes first
  // because a missing reference would otherwise equal a missing field. Since the selector returns
  // a boolean, the component renders again only when the answer changes.
  const isOwn = useStore(
    sessionStore,
    ({ user }) => userId !== undefined && (user?.id === userId || user?.userId === userId),
  );
  // Hooks must run on every render, so all three are called and their flags decide which of them
  // may fetch.
  const inventory = useAvatarFrameInventory(isOwn);
  const ownSubscription = useHasActiveSubscription(isOwn && knownSubscription === undefined);
  const appearance = useUserAppearance(userId, !isOwn);
  const selection = isOwn ? inventory.data?.selections.avatar_frame : appearance.frameSelection;
  // A subscription status given by the caller wins, and `??` lets a given false count as an
  // answer.
  const hasSubscription = knownSubscription ?? (isOwn ? ownSubscription : appearance.hasSubscription);
  // An unknown subscription counts as none, so a subscriber without a chosen frame wears the
  // default one until the answer arrives.
  return resolveAvatarFrameId(selection, hasSubscription ?? false);
}

export function UserAvatar({
  avatarUrl,
  alt = 'Profile',
  size = 'md',
  onClick,
  userId,
  className,
  isLoading = false,
  hasSubscription,
  frameId: givenFrameId,
  interactive = true,
}: UserAvatarProps) {
  const { shown, handleError } = useAvatarPicture(avatarUrl, userId);
  const wornFrameId = useFrameId(userId, hasSubscription);
  // The hook above runs even when a frame is given, because hooks cannot be skipped.
  const frameId = givenFrameId ?? wornFrameId;
  const [isProfileOpen, setIsProfileOpen] = useState(false);
  const look = sizes[size];
  // The two plain frames use the margin and radius of the chosen size. The others use percentages,
  // so the picture takes the middle 80% of the box at each size.
  const isPlainFrame = frameId === 'default' || frameId === 'premium';
  const picturePlace = isPlainFrame
    ? { inset: look.margin, borderRadius: look.radius }
    : { inset: '10%', borderRadius: '18%' };

  const content = (
    <>
      <span className="absolute overflow-hidden bg-deep" style={picturePlace}>
        <img
          src={shown}
          alt={alt}
          draggable={false}
          className="size-full object-cover"
          onError={handleError}
        />
      </span>
      <AvatarFrameOverlay frameId={frameId} />
      {isLoading && (
        <span
          role="status"
          aria-busy="true"
          aria-label="در حال آپلود تصویر پروفایل"
          className="absolute inset-1.5 z-20 flex items-center justify-center bg-ink/45"
          style={{ borderRadius: picturePlace.borderRadius }}
        >
          <span
            className={joinClasses(
              // A lobby may search for players for minutes.
              'animate-[spin_1s_steps(12)_infinite] rounded-full border-2 border-white/35 border-t-white',
              look.spinner,
            )}
          />
        </span>
      )}
    </>
  );
  const boxClasses = joinClasses('relative block shrink-0', look.box, className);
  // A span can also stand inside a button of the caller, where a nested button would be invalid
  // HTML.
  if (!interactive || !(onClick || userId)) return <span className={boxClasses}>{content}</span>;

  // The sheet is a sibling of the button and not its child, so clicks inside the sheet do not
  // bubble to the button's handler.
  return (
    <>
      <button
        type="button"
        disabled={isLoading}
        className={joinClasses('press', boxClasses)}
        onPointerDown={sinkWhilePressed}
        onClick={() => (onClick ? onClick() : setIsProfileOpen(true))}
      >
        {content}
      </button>
      {userId && !onClick && (
        <PlayerProfileSheet isOpen={isProfileOpen} userId={userId} onClose={() => setIsProfileOpen(false)} />
      )}
    </>
  );
}
