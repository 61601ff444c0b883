/*
 * Checks how pages of messages are joined into one conversation and how that conversation is cut
 * into parts. Messages are numbered by the minute they were written in, so a range such as 41 to
 * 60 describes a whole page and its order. The merging and splitting functions are called
 * directly, while loading an older page runs against a real query cache with a mocked request.
 */
import { QueryClient } from '@tanstack/react-query';
import { expect, it, test, vi } from 'vitest';
import { getChat } from '#core/rest/chat.ts';
import { type LoadedThread, threadKeyOf } from '#people/chats/cachedThread.ts';
import type { DirectChatThread, DirectMessage } from '#rules/records/social.ts';
import { createConversation } from './conversation.ts';
import { splitIntoParts } from './messageParts.ts';
import { loadOlderPage, mergeNewestPage } from './thread.ts';

// Without a factory every function of the module becomes an empty mock, so each test has to supply
// the pages that getChat returns.
vi.mock('#core/rest/chat.ts');

const friend = { id: 'reza', userId: '200000000001' } as DirectChatThread['friend'];

/** The message that was written in this minute. */
const message = (minute: number): DirectMessage => ({
  id: `m${minute}`,
  senderId: 'reza',
  receiverId: 'sara',
  message: String(minute),
  isSeen: true,
  createdAt: new Date(Date.UTC(2026, 0, 1, 0, minute)).toISOString(),
});

/** Messages from the first minute to the last. */
const span = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => message(first + index));

const page = (messages: DirectMessage[], hasMore = true): DirectChatThread => ({ friend, messages, hasMore });

/**
 * `until` is given apart from the messages, as those that came by socket can be later than the
 * last loaded page. Messages 41 to 64 with 60 mean that the last four came that way.
 */
const loaded = (messages: DirectMessage[], until: number, hasMore = false): LoadedThread => ({
  ...page(messages, hasMore),
  completeUntil: message(until).createdAt,
});

// Each row gives the newest page, the conversation before it, the first and last minute expected,
// and hasMore. A page from 45 touches a conversation complete until 60, so 1 to 44 are kept before
// it. A page from 80 leaves a gap after 60, so everything older is dropped.
test.each<[string, DirectChatThread, LoadedThread | undefined, number[], boolean]>([
  ['the first page', page(span(41, 60)), undefined, [41, 60], true],
  ['keeps older pages', page(span(45, 64)), loaded(span(1, 60), 60), [1, 64], false],
  ['keeps what arrived by socket', page(span(45, 64)), loaded(span(41, 64), 60, true), [41, 64], true],
  ['too much was missed', page(span(80, 99)), loaded(span(1, 60), 60), [80, 99], true],
  [
    'too much was missed, though the latest came by socket',
    page(span(80, 99)),
    loaded([...span(1, 60), ...span(79, 99)], 60),
    [80, 99],
    true,
  ],
  ['the friend deleted older ones', page(span(50, 60), false), loaded(span(1, 60), 60), [50, 60], false],
  ['everything was deleted', page([], false), loaded(span(1, 60), 60), [], false],
])('newest page: %s', (_name, newest, before, range, hasMore) => {
  // The same conversation serves as both states, meaning that nothing changed during the request.
  const merged = mergeNewestPage(newest, before, before);
  const [first, last] = range;
  expect(merged.messages.map(({ id }) => id)).toEqual(
    first === undefined || last === undefined ? [] : span(first, last).map(({ id }) => id),
  );
  expect(merged.hasMore).toBe(hasMore);
});

it('what changes while a page is on its way is newer than the page', () => {
  const atRequest = loaded(span(1, 5), 5);
  const edited = { ...message(3), message: 'edited' };
  // Compared with the request, 2 was deleted, 3 edited and 6 added. The page still has the old 1
  // to 5, so each of these changes must win over it.
  const now = { ...atRequest, messages: [message(1), edited, message(4), message(5), message(6)] };
  const merged = mergeNewestPage(page(span(1, 5), false), now, atRequest);
  expect(merged.messages.map((entry) => entry.message)).toEqual(['1', 'edited', '4', '5', '6']);
});

it('an older page that no longer adjoins the conversation is dropped', async () => {
  const conversation = createConversation({
    friendId: 'reza',
    asSupport: false,
    token: 'token',
    userId: 'sara',
    cache: new QueryClient(),
  });
  const key = threadKeyOf(conversation);
  const { cache } = conversation;
  const ids = () => cache.getQueryData<LoadedThread>(key)?.messages.map(({ id }) => id);

  cache.setQueryData(key, loaded(span(41, 60), 60, true));
  // Ends at 40, right before the oldest cached message, 41. Its hasMore is true, which the second
  // load below needs to start at all.
  vi.mocked(getChat).mockResolvedValueOnce(page(span(21, 40)));
  await loadOlderPage(conversation);
  // The flag is reset through notifyManager, which may run only after loadOlderPage has resolved.
  await vi.waitFor(() => expect(conversation.store.getState().isLoadingOlder).toBe(false));
  expect(ids()).toEqual(span(21, 60).map(({ id }) => id));

  // Replaces the conversation while the request is running. Its oldest message is now 80 instead
  // of 21, so the page of 1 to 20 must be ignored.
  vi.mocked(getChat).mockImplementationOnce(async () => {
    cache.setQueryData(key, loaded(span(80, 99), 99, true));
    return page(span(1, 20));
  });
  await loadOlderPage(conversation);
  expect(ids()).toEqual(span(80, 99).map(({ id }) => id));
  await vi.waitFor(() => expect(conversation.store.getState().isLoadingOlder).toBe(false));
});

it('older and newer messages leave the parts between them as they are', () => {
  const origin = message(100).createdAt;
  // The day belongs in the key because a part's number can occur on two days when midnight falls
  // inside that part.
  const partsOf = (messages: DirectMessage[]) =>
    new Map(
      splitIntoParts(messages, origin).flatMap((day) =>
        day.parts.map((part) => [`${day.key} ${part.key}`, part.messages.map(({ id }) => id).join()]),
      ),
    );
  // Counted from minute 100, the messages 80 to 99 are part -1, 100 to 119 part 0 and 120 to 139
  // part 1. Starting at 40 instead must not shift these borders.
  const before = partsOf(span(80, 139));
  const after = partsOf(span(40, 150));
  expect(before.size).toBeGreaterThan(2);
  for (const [key, ids] of before) expect(after.get(key)).toBe(ids);
  // Joined again, the parts give every message once and in order.
  expect([...after.values()].join()).toBe(
    span(40, 150)
      .map(({ id }) => id)
      .join(),
  );
});
