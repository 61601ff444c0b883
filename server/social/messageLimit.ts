import type { UserId } from '#rules/records/ids.ts';
import { createLimit } from '../auth/limits.ts';

/**
 * Counts a sender's message, or refuses it when too many came at once.
 * The limits are above what anybody types; they only stop a flood.
 */
export function createMessageLimit(now: () => number, allowed: number, windowMs: number) {
  const limit = createLimit(now, allowed, windowMs);
  return (userId: UserId) => {
    limit.check(userId, 'کمی آهسته‌تر پیام بفرستید.');
    limit.count(userId);
  };
}
