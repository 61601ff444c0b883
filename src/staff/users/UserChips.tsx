/*
 * Shows a user's role and notable states as small chips. The role chip is always there; the ban
 * and hidden-badge chips also need `isComplete`.
 */
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { StaffChip } from '../lists/StaffChip.tsx';
import { newcomerXpThreshold } from './userTraits.ts';

/**
 * A role without an entry here gets the `normal` chip.
 */
const roleChips = {
  admin: { text: 'ادمین', tone: 'amber' },
  observer: { text: 'ناظر', tone: 'green' },
  normal: { text: 'عادی', tone: 'blue' },
} as const;

interface UserChipsProps {
  user: AdminUserRecord;
  /** With what only administrators can change. */
  isComplete?: boolean;
}

export function UserChips({ user, isComplete = false }: UserChipsProps) {
  // Compared with false strictly, so a staff member whose `showStaffBadge` is undefined does not
  // count as hidden.
  const isBadgeHidden = isStaffRole(user.role) && user.showStaffBadge === false;
  return (
    <>
      <StaffChip {...(roleChips[user.role] ?? roleChips.normal)} />
      {user.superVip && <StaffChip text="Super VIP" tone="violet" />}
      {isComplete && user.botBanned && <StaffChip text="بن بات" tone="rose" />}
      {isComplete && isBadgeHidden && <StaffChip text="تیک مخفی" tone="grey" />}
      {user.xp < newcomerXpThreshold && <StaffChip text="تازه‌کار" tone="green" />}
    </>
  );
}
