/*
 * Checks the sort order of friends with a single list in which neighbours differ in the criterion
 * that should decide between them. The list is written in the expected order, shuffled and sorted
 * back.
 */
import { expect, it } from 'vitest';
import type { FriendRecord } from '#rules/records/social.ts';
import { sortFriends } from './friendOrder.ts';

/**
 * Gives 10:00 UTC on a day of one month; `day(2)` is '2026-01-02T10:00:00.000Z'.
 */
const day = (number: number) => `2026-01-${String(number).padStart(2, '0')}T10:00:00.000Z`;

const message = (createdAt: string) => ({
  id: '1',
  senderId: 'a',
  receiverId: 'b',
  message: '',
  isSeen: true,
  createdAt,
});

/**
 * Equal defaults make friends tie in whatever `given` leaves out.
 */
const friend = (id: string, given: Partial<FriendRecord>): FriendRecord => ({
  id,
  userId: id,
  fullName: id,
  avatarUrl: null,
  role: 'normal',
  showStaffBadge: true,
  isOnline: true,
  isInGame: false,
  lastSeenAt: day(1),
  unreadCount: 0,
  lastMessage: null,
  createdAt: day(1),
  ...given,
});

it('puts friends in the order of presence, unread messages, last message and friendship', () => {
  // The later criteria are set against the earlier ones: 'never seen' has 9 unread messages and
  // still follows those seen on day 1, and 'offline' was seen last of all but stays below those
  // online.
  const sorted = [
    friend('seen later', { lastSeenAt: day(2) }),
    friend('more unread', { unreadCount: 2, lastMessage: message(day(1)) }),
    friend('newer message', { unreadCount: 1, lastMessage: message(day(4)) }),
    friend('older message', { unreadCount: 1, lastMessage: message(day(3)) }),
    friend('newer friend', { createdAt: day(5) }),
    friend('older friend', { createdAt: day(4) }),
    friend('never seen', { lastSeenAt: null, unreadCount: 9 }),
    friend('offline', { isOnline: false, lastSeenAt: day(9), unreadCount: 9 }),
    friend('offline longer', { isOnline: false, lastSeenAt: 'broken' }),
  ];
  // A fixed permutation, so that a failure can be repeated.
  const shuffled = [6, 2, 8, 0, 4, 7, 1, 5, 3].map((index) => sorted[index]!);
  expect(sortFriends(shuffled).map(({ id }) => id)).toEqual(sorted.map(({ id }) => id));
});
