/*
 * Draws a check mark badge, or nothing for accounts that are neither support nor approved by
 * `showsStaffBadge`.
 */
import { isSupportContact } from '#people/presence.ts';
import type { ChatPartner } from '#runtime/rules/records/social.ts';
import { showsStaffBadge } from '#runtime/rules/sharedRules.ts';

/** Marks accounts that speak for the platform. */
export function StaffBadge({ user }: { user: Pick<ChatPartner, 'userId' | 'role' | 'showStaffBadge'> }) {
  const isSupport = isSupportContact(user);
  // Support passes without asking `showsStaffBadge`, so its badge does not depend on that rule.
  if (!isSupport && !showsStaffBadge(user)) return null;
  // Support gets the admin title whatever its role; of the rest only `admin` does, and another
  // role that reaches this line gets the second title.
  const title = isSupport || user.role === 'admin' ? 'ادمین' : 'ناظر';
  return (
    <svg viewBox="0 0 20 20" role="img" aria-label={title} className="size-4.5 shrink-0">
      <title>{title}</title>
      <path
        d="M10 .8l2.500 1.800 3.100-.1.900 2.900 2.500 1.800-1 2.900 1 2.900-2.500 1.800-.9 2.900-3.100-.1L10 19.400l-2.500-1.800-3.100.1-.9-2.900L1 13l1-2.900-1-2.900 2.500-1.800.9-2.900 3.100.1z"
        fill="#1f86e8"
      />
      <path
        d="M6 10.300l2.700 2.700L14 7.600"
        fill="none"
        stroke="#fff"
        strokeWidth="2.300"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
}
