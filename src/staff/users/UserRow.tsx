/*
 * Draws one user of the list: avatar, name, presence, chips and a menu. The row holds no state;
 * clicks go to the handlers it is given.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { formatLastSeenShort, presenceUnitClass } from '#people/presence.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import type { DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import { RowMenu } from '../lists/RowMenu.tsx';
import { UserChips } from './UserChips.tsx';

/** In pixels. */
export const userRowHeight = 64;

/**
 * The row fills its container's height, so its content has to fit in `userRowHeight`, which the
 * list uses for every row.
 */
interface UserRowProps {
  user: AdminUserRecord;
  /**
   * Handed on to UserChips, where undefined counts as false.
   */
  isComplete?: boolean;
  menu: readonly DropdownMenuItem[];
  onPictureClick: () => void;
}

export function UserRow({ user, isComplete, menu, onPictureClick }: UserRowProps) {
  // The label is the text shown, and the unit picks its colour class, so both come from the same
  // reading of presence.
  const presence = formatLastSeenShort(user.lastSeenAt, user.isOnline);
  return (
    <article className="flex h-full items-center gap-2.5 ps-2">
      <UserAvatar size="sm" avatarUrl={user.avatarUrl} alt={user.userId} onClick={onPictureClick} />
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline justify-between gap-2">
          <bdi className="truncate text-[15px] font-bold">{displayNameOf(user)}</bdi>
          <span dir="ltr" className={`shrink-0 text-xs font-bold ${presenceUnitClass(presence.unit)}`}>
            {presence.label}
          </span>
        </span>
        <span className="mt-0.5 flex gap-1">
          <UserChips user={user} isComplete={isComplete} />
        </span>
      </span>
      <RowMenu label="منوی کاربر" items={menu} />
    </article>
  );
}
