/*
 * Checks the unseen filter with two pairs that differ only in their counts, 0 and 3: switched on,
 * it keeps just the second; switched off, it keeps both in their order.
 */
import { expect, test } from 'vitest';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { filterUserChats } from './userChatFilter.ts';

const person = (userId: string) => ({ id: userId, userId, fullName: null, avatarUrl: null });
const pair = (unseenCount: number): UserChatPair => ({
  userA: person('111111111111'),
  userB: person('222222222222'),
  unseenCount,
  lastMessage: null,
  lastMessageAt: null,
});

test('only conversations with unseen messages are kept when asked', () => {
  const pairs = [pair(0), pair(3)];
  expect(filterUserChats(pairs, { unseenOnly: true })).toEqual([pairs[1]]);
  expect(filterUserChats(pairs, { unseenOnly: false })).toEqual(pairs);
});
