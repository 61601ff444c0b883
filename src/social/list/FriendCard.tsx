/*
 * Renders one friend as a row that links to the chat, with presence, last message and unread
 * count. The row answers two gestures: a tap follows the link, and a long press calls
 * `onRemoveFriendRequest` with the friend. The support contact is a special case, with its own
 * presence and its own text for an empty chat.
 */
import { Link } from 'react-router';
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import {
  formatPresenceText,
  isSupportContact,
  presenceDotClass,
  presenceTextClass,
} from '#people/presence.ts';
import { StaffBadge } from '#people/StaffBadge.tsx';
import type { FriendRecord } from '#rules/records/social.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useLongPress } from './longPress.ts';

interface FriendCardProps {
  friend: FriendRecord;
  /** Called after a long press; asks whether the friend shall be removed. */
  onRemoveFriendRequest?: (friend: FriendRecord) => void;
}

/**
 * With no message yet, the support contact gets an invitation to ask and other friends a note that
 * nothing has been written.
 */
function describeLastMessage({ lastMessage, userId }: FriendRecord): string {
  if (lastMessage) return getMessageDisplayText(lastMessage.message);
  return isSupportContact({ userId })
    ? 'هر سوالی داری از پشتیبانی بپرس.'
    : 'هنوز پیامی بین شما رد و بدل نشده است.';
}

export function FriendCard({ friend, onRemoveFriendRequest }: FriendCardProps) {
  // Without a callback the hook receives undefined rather than a function that would call nothing.
  const press = useLongPress(onRemoveFriendRequest && (() => onRemoveFriendRequest(friend)));
  const isSupport = isSupportContact(friend);
  // Support counts as online whatever its record says, and the next constant keeps it out of
  // games: a support record with `isOnline` false still gives online true and in game false.
  const isOnline = isSupport || friend.isOnline;
  const isInGame = !isSupport && friend.isOnline && friend.isInGame;
  const hasUnread = friend.unreadCount > 0;
  return (
    <Link
      to={`/chat/${friend.id}`}
      draggable={false}
      className="press chat-row h-[72px]"
      {...press}
      onPointerDown={(event) => {
        // This handler comes after the `press` spread and replaces its `onPointerDown`, so that
        // one has to be called here by hand or the long press would miss its pointer down event.
        sinkWhilePressed(event);
        press.onPointerDown?.(event);
      }}
    >
      <span className="relative shrink-0">
        <UserAvatar
          avatarUrl={friend.avatarUrl}
          userId={friend.id}
          alt={displayNameOf(friend)}
          interactive={false}
        />
        <span
          className={joinClasses(
            'absolute right-0 bottom-0 z-20 size-4 rounded-full border-[3px] border-white',
            presenceDotClass(isOnline, isInGame),
          )}
        />
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1">
          <bdi className="truncate text-[15px] leading-6 font-extrabold">{displayNameOf(friend)}</bdi>
          <StaffBadge user={friend} />
          <span
            className={joinClasses(
              'ms-auto shrink-0 ps-1.5 text-[11px] font-bold',
              presenceTextClass(isOnline, isInGame),
            )}
          >
            {isSupport ? 'آنلاین' : formatPresenceText(friend.lastSeenAt, isOnline, isInGame)}
          </span>
        </span>
        <span className="flex items-center gap-1.5">
          <bdi
            className={joinClasses(
              'flex-1 truncate text-right text-[13px] leading-5.5',
              hasUnread ? 'font-bold text-[#0f62bd]' : 'font-medium text-ink/70',
            )}
          >
            {describeLastMessage(friend)}
          </bdi>
          {hasUnread && <span className="unread-badge">{friend.unreadCount} پیام جدید</span>}
        </span>
      </span>
    </Link>
  );
}
