import { getAllAvatars } from '#core/hostMedia.ts';
import { defaultAvatarUrl } from '#people/avatar/avatarPicture.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';

/** Players with less experience are marked as newcomers. */
export const newcomerXpThreshold = 100;

export function avatarUrlsOrDefault(avatarUrl: string | null): string[] {
  const pictures = getAllAvatars(avatarUrl);
  return pictures.length > 0 ? pictures : [defaultAvatarUrl];
}

/** The list's row after a change. Answers to changes may have an older presence than the list. */
export const withAnswer = (row: AdminUserRecord, answer: Partial<AdminUserRecord>): AdminUserRecord => ({
  ...row,
  ...answer,
  isOnline: row.isOnline,
  lastSeenAt: row.lastSeenAt,
});
