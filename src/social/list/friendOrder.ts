/*
 * Sorts a copy of the friends by a chain of differences, in which the first that is not 0 decides
 * and each one puts the larger value first.
 */
import type { FriendRecord } from '#rules/records/social.ts';

/**
 * Missing and unreadable times count as 0, the oldest: 'broken' parses to NaN, which `||`
 * replaces.
 */
const timeOf = (time: string | null | undefined) => Date.parse(time ?? '') || 0;

export const lastSeenTime = ({ lastSeenAt }: Pick<FriendRecord, 'lastSeenAt'>) => timeOf(lastSeenAt);

export const sortFriends = (friends: readonly FriendRecord[]): FriendRecord[] =>
  [...friends].sort(
    (a, b) =>
      Number(b.isOnline) - Number(a.isOnline) ||
      lastSeenTime(b) - lastSeenTime(a) ||
      b.unreadCount - a.unreadCount ||
      timeOf(b.lastMessage?.createdAt) - timeOf(a.lastMessage?.createdAt) ||
      timeOf(b.createdAt) - timeOf(a.createdAt),
  );
