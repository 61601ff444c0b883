/*
 * Draws a verified icon for support contacts and for users whom the shared rule accepts, and
 * nothing for others.
 */
import type { ChatPartner } from '#rules/records/social.ts';
import { showsStaffBadge } from '#rules/sharedRules.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { isSupportContact } from './presence.ts';

/** Marks accounts that speak for the platform. */
export function StaffBadge({ user }: { user: Pick<ChatPartner, 'userId' | 'role' | 'showStaffBadge'> }) {
  const isSupport = isSupportContact(user);
  if (!isSupport && !showsStaffBadge(user)) return null;
  // A support contact gets the first title whatever its role is; of the others, only admins do.
  const title = isSupport || user.role === 'admin' ? 'ادمین' : 'ناظر';
  return <SpriteIcon name="verified" size={20} alt={title} title={title} />;
}
