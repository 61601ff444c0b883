import { expect, test } from 'vitest';
import type { UserChatPair } from '#rules/records/staffRooms.ts';
import { filterUserChats, matchesUserChatSearch } from './userChatFilter.ts';

const person = (fullName: string | null, userId: string) => ({
  id: userId,
  userId,
  fullName,
  avatarUrl: null,
});
const pair = (unseenCount: number): UserChatPair => ({
  userA: person('Sara', '111111111111'),
  userB: person(null, '222222222222'),
  unseenCount,
  lastMessage: null,
  lastMessageAt: null,
});

test.each([
  ['', true],
  ['  sARA ', true],
  ['1111', true],
  ['2222', true],
  ['null', false],
  ['رضا', false],
])('the search "%s" finds the two: %s', (search, isFound) => {
  expect(matchesUserChatSearch(pair(0), search)).toBe(isFound);
});

test('only conversations with unseen messages are kept when asked', () => {
  const pairs = [pair(0), pair(3)];
  expect(filterUserChats(pairs, { unseenOnly: true })).toEqual([pairs[1]]);
  expect(filterUserChats(pairs, { unseenOnly: false })).toEqual(pairs);
});
