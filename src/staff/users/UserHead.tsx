/*
 * Lays out the top of a user's edit form: the picture passed as children beside chips, handle,
 * sign-up date and last login. It leaves `isComplete` unset on UserChips, so the bot ban and the
 * hidden badge are not shown here.
 */
import type { ReactNode } from 'react';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { formatFaDate } from '#ui/text/dates.ts';
import { formatLastLoginSource } from '#ui/text/format.ts';
import { UserChips } from './UserChips.tsx';

interface UserHeadProps {
  user: AdminUserRecord;
  /** The picture. */
  children: ReactNode;
  /** Below the text. */
  action?: ReactNode;
}

/** Who is being edited. */
export function UserHead({ user, children, action }: UserHeadProps) {
  return (
    <div className="flex items-center gap-3">
      {children}
      <div className="min-w-0 text-xs leading-5 font-bold text-ink/70">
        <p className="mb-1 flex flex-wrap gap-1">
          <UserChips user={user} />
        </p>
        <p>
          <bdi dir="ltr">@{user.userId}</bdi>
        </p>
        <p>ثبت‌نام: {formatFaDate(user.createdAt)}</p>
        <p>آخرین ورود: {formatLastLoginSource(user)}</p>
        {action}
      </div>
    </div>
  );
}
