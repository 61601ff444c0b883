import { useRef, useState } from 'react';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { LevelBadge } from '#people/LevelBadge.tsx';
import { PlayerProfileSheet } from '#people/profile/PlayerProfileSheet.tsx';
import type { UserHandle, UserId } from '#rules/records/ids.ts';
import { DropdownMenu, type DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { muteIconUrl } from '#ui/pictures/pictures.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { SeatTimers } from './SeatTimers.tsx';
import { SpeechBubble } from './SpeechBubble.tsx';
import { type SeatTimes, useSeatClock } from './seatClock.ts';
import { useLongPress } from './useLongPress.ts';
import './seats.css';

interface PlayerSeatBadgeProps extends Partial<SeatTimes> {
  userUuid: UserId;
  /** Public handle; shown when there is no name. */
  userId: UserHandle;
  fullName?: string | null;
  avatarUrl?: string | null;
  isSelf?: boolean;
  isBot?: boolean;
  /** The player is speaking in voice chat. */
  isTalking?: boolean;
  /** The player has turned off the voice chat's sound. */
  isDeafened?: boolean;
  isOwner?: boolean;
  /** For the lobby; without it no dot is shown. */
  isReady?: boolean;
  /** The player has voted to cancel the match. */
  cancelRequested?: boolean;
  /** The player's latest chat message. */
  floatingMessage?: string;
  /** Class with the width of a message that takes one line, always above the badge. */
  lowBubbleClass?: string;
  nameClassName?: string;
  /** For the viewer's own badge; another player's opens the profile. */
  onClick?: () => void;
  /** Menu for the room's owner. */
  ownerMenuItems?: readonly DropdownMenuItem[];
  hasSubscription?: boolean;
  /** Points in this game. */
  gameScore?: number;
}

const lowBubble = (widthClass: string) =>
  ({
    sides: ['top'],
    // Bubbles are placed as if they were at least 36 px high; this one is lower.
    offset: -8,
    className: 'is-low',
    contentClassName: `${widthClass} [&>span]:line-clamp-1`,
  }) as const;

/** A seated player's badge: avatar, name, turn and connection state. */
export function PlayerSeatBadge({
  userUuid,
  userId,
  fullName,
  avatarUrl,
  isSelf = false,
  isBot = false,
  isTalking = false,
  isDeafened = false,
  isOwner = false,
  isReady,
  cancelRequested = false,
  floatingMessage,
  lowBubbleClass,
  nameClassName,
  onClick,
  ownerMenuItems = [],
  hasSubscription,
  gameScore = 0,
  isCurrentTurn = false,
  isConnected = true,
  ...times
}: PlayerSeatBadgeProps) {
  const badge = useRef<HTMLDivElement>(null);
  const clock = useSeatClock({ isCurrentTurn, isConnected, ...times });
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const [isProfileOpen, setIsProfileOpen] = useState(false);
  /** The sheet is mounted at its first opening, as a table has many badges. */
  const [hasProfileSheet, setHasProfileSheet] = useState(false);
  const hasMenu = ownerMenuItems.length > 0;
  const name = fullName || userId;
  const muteText = isBot ? 'میکروفن ربات بسته است' : 'صدای بازیکنان قطع است';

  const press = useLongPress({
    onLongPress: hasMenu ? () => setIsMenuOpen(true) : null,
    onTap: () => {
      if (isSelf) return onClick?.();
      setHasProfileSheet(true);
      setIsProfileOpen(true);
    },
  });

  return (
    <div ref={badge} className="relative flex w-[84px] max-w-full flex-col items-center">
      <SpeechBubble
        message={floatingMessage}
        anchorRef={badge}
        {...(lowBubbleClass && lowBubble(lowBubbleClass))}
      />
      <SeatTimers clock={clock} />
      <button type="button" className={joinClasses('press seat', !isConnected && 'is-offline')} {...press}>
        <span className={joinClasses('seat-picture', clock.isActiveTurn && 'is-on-turn')}>
          <UserAvatar
            avatarUrl={avatarUrl}
            userId={userUuid}
            hasSubscription={hasSubscription}
            size="md"
            interactive={false}
            alt={name}
            className="isolate"
          />
          <LevelBadge score={gameScore} className="absolute! -right-2 -bottom-1.5" />
          {isTalking && !isBot && (
            <SpriteIcon
              name="audio"
              size={28}
              alt="Talking"
              className="animate-talking-shake absolute! -right-2 -bottom-1.5"
            />
          )}
          {(isBot || isDeafened) && (
            <span title={muteText} className="absolute -bottom-1 -left-1.5 size-5">
              <AssetImage src={muteIconUrl} alt={muteText} draggable={false} className="size-full" />
            </span>
          )}
          {cancelRequested && isConnected && (
            <span title="درخواست لغو دارد" className="seat-dot -left-0.5 bg-coral" />
          )}
          {isReady !== undefined && (
            <span
              title={isReady ? 'Ready' : 'Not ready'}
              className={joinClasses('seat-dot -right-0.5', isReady ? 'bg-leaf' : 'bg-slate-400')}
            />
          )}
        </span>
        <span className={joinClasses('seat-name', clock.isActiveTurn && 'is-on-turn')}>
          <span dir="auto" className={joinClasses('truncate', nameClassName)}>
            {name}
          </span>
          {isOwner && <SpriteIcon name="owner" size={12} alt="Owner" />}
        </span>
      </button>
      {hasMenu && (
        <DropdownMenu
          align="end"
          open={isMenuOpen}
          onOpenChange={setIsMenuOpen}
          items={ownerMenuItems}
          trigger={
            <button type="button" aria-label="گزینه‌های بازیکن" className="seat-menu-button">
              ▾
            </button>
          }
        />
      )}
      {hasProfileSheet && (
        <PlayerProfileSheet
          isOpen={isProfileOpen}
          userId={userUuid}
          onClose={() => setIsProfileOpen(false)}
        />
      )}
    </div>
  );
}
