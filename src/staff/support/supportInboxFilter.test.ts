/*
 * Checks the inbox filter against all four settings of its two flags, using the ids of the threads
 * that remain.
 */
import { expect, test } from 'vitest';
import type { SupportThread } from '#rules/records/social.ts';
import { filterSupportThreads } from './supportInboxFilter.ts';

const thread = (id: string, hasOnlyWelcomeMessage: boolean, unreadCount: number): SupportThread => ({
  user: { id, userId: id, fullName: null, avatarUrl: null, isOnline: false, lastSeenAt: null },
  lastMessage: { message: 'سلام' },
  unreadCount,
  hasOnlyWelcomeMessage,
});

/**
 * One thread for each mix of welcome-only and unread, so a flag that is ignored or swapped changes
 * some expected list.
 */
const threads = [
  thread('welcome', true, 0),
  thread('welcome, unread', true, 1),
  thread('read', false, 0),
  thread('unread', false, 2),
];

test.each([
  [false, false, ['read', 'unread']],
  [true, false, ['welcome', 'welcome, unread', 'read', 'unread']],
  [false, true, ['unread']],
  [true, true, ['welcome, unread', 'unread']],
])('with welcomes %s and unread only %s', (showWelcomeOnlyThreads, unreadOnly, shown) => {
  // The comparison covers order too: filtering must keep the threads in their given sequence.
  const kept = filterSupportThreads(threads, { showWelcomeOnlyThreads, unreadOnly });
  expect(kept.map(({ user }) => user.id)).toEqual(shown);
});
