/*
 * Draws one conversation between two users as a single clickable row: overlapping avatars, both
 * names, the latest message and a footer with both user ids. The unseen count decides the look,
 * with a badge and bold blue text above zero, and a grey chip and plain text at zero. The names
 * are drawn by a separate component, which the heading of the opened conversation uses too. The
 * row keeps no state, so what it shows changes only with its props.
 */
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { StaffChip } from '../lists/StaffChip.tsx';
import { UnreadBadge } from '../lists/UnreadBadge.tsx';
import { formatChatTime } from './chatTimes.ts';

/** In pixels. */
export const userChatRowHeight = 82;

/**
 * Each name sits in its own bdi, so a Latin name beside a Persian one cannot pull the arrow or the
 * other name out of order.
 */
export const PairNames = ({ pair: { userA, userB } }: { pair: UserChatPair }) => (
  <>
    <bdi>{displayNameOf(userA)}</bdi> ↔ <bdi>{displayNameOf(userB)}</bdi>
  </>
);

export function UserChatRow({ pair, onClick }: { pair: UserChatPair; onClick: () => void }) {
  // A pair may have no message yet: a null lastMessage gives the fixed text for an empty
  // conversation, and a null lastMessageAt drops the time from the footer.
  const { lastMessage, lastMessageAt, unseenCount, userA, userB } = pair;
  return (
    <button
      type="button"
      className="flex h-full w-full flex-col justify-center px-2 text-start active:bg-ink/5"
      onClick={onClick}
    >
      <span className="flex w-full items-center gap-2">
        <span className="flex shrink-0">
          {[userA, userB].map((user) => (
            <UserAvatar
              key={user.id}
              size="sm"
              className="-ms-4 first:ms-0"
              interactive={false}
              avatarUrl={user.avatarUrl}
              alt={displayNameOf(user)}
            />
          ))}
        </span>
        <span className="min-w-0 flex-1">
          <span className="flex items-center justify-between gap-2">
            <span className="truncate text-[15px] font-bold">
              <PairNames pair={pair} />
            </span>
            {unseenCount > 0 ? (
              <UnreadBadge count={unseenCount} />
            ) : (
              <StaffChip text="سین‌شده" tone="grey" className="shrink-0" />
            )}
          </span>
          <span
            dir="auto"
            className={joinClasses(
              'block truncate text-right text-sm',
              unseenCount > 0 ? 'font-bold text-[#1d4ed8]' : 'text-ink/70',
            )}
          >
            {lastMessage ? getMessageDisplayText(lastMessage) : 'بدون پیام'}
          </span>
        </span>
        <span aria-hidden="true" className="text-2xl text-ink/40">
          ‹
        </span>
      </span>
      <span className="mt-0.5 w-full truncate text-[11px] font-bold text-ink/70">
        {userA.userId} · {userB.userId}
        {lastMessageAt && ` · آخرین پیام ${formatChatTime(lastMessageAt)}`}
      </span>
    </button>
  );
}
