/*
 * Derives short texts for showing a user, with the handle standing in for a missing or blank full
 * name.
 */
import type { UserHandle } from '#rules/records/ids.ts';

/** Two initials of a name. */
export function initialsOf(name: string): string {
  return name.slice(0, 2).toUpperCase();
}

export function displayNameOf(user: { fullName?: string | null; userId: UserHandle }): string {
  return user.fullName?.trim() || user.userId;
}
