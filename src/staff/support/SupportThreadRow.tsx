/*
 * Draws one conversation of the inbox as a link to its chat, with the player's avatar, presence,
 * last message and unread count. The row keeps no state and takes everything from the thread. Its
 * height is a shared constant because the inbox passes it to the row list, while the link just
 * fills the space it gets.
 */
import { Link } from 'react-router';
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { formatLastSeen } from '#people/presence.ts';
import type { SupportThread } from '#rules/records/social.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { UnreadBadge } from '../lists/UnreadBadge.tsx';

/** In pixels. */
export const supportThreadRowHeight = 68;

interface SupportThreadRowProps {
  thread: SupportThread;
  backTo: string;
}

/**
 * `backTo` is encoded because it travels inside another query string: `/staff?tab=a&x=1` would
 * otherwise lose `x=1` to the chat's own parameters. An unread count above zero also makes the
 * message bold and blue. `dir="auto"` lets each message set its own direction, though it stays
 * aligned to the right.
 */
export function SupportThreadRow({ thread, backTo }: SupportThreadRowProps) {
  const { user, lastMessage, unreadCount } = thread;
  return (
    <Link
      to={`/chat/${user.id}?asSupport=1&from=${encodeURIComponent(backTo)}`}
      className="flex h-full items-center gap-2.5 px-2 active:bg-ink/5"
    >
      <span className="relative">
        <UserAvatar size="sm" avatarUrl={user.avatarUrl} alt={user.userId} />
        <span
          className={joinClasses(
            'absolute right-0 bottom-0 z-10 size-3 rounded-full ring-2 ring-white',
            user.isOnline ? 'bg-green-500' : 'bg-slate-400',
          )}
        />
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline justify-between gap-2">
          <bdi className="truncate text-[15px] font-bold">{displayNameOf(user)}</bdi>
          <span className="shrink-0 text-xs font-bold text-ink/70">
            {formatLastSeen(user.lastSeenAt, user.isOnline)}
          </span>
        </span>
        <span className="mt-0.5 flex items-center gap-2">
          <span
            dir="auto"
            className={joinClasses(
              'min-w-0 flex-1 truncate text-right text-sm',
              unreadCount > 0 ? 'font-bold text-[#1d4ed8]' : 'text-ink/70',
            )}
          >
            {getMessageDisplayText(lastMessage.message)}
          </span>
          <UnreadBadge count={unreadCount} />
        </span>
      </span>
    </Link>
  );
}
