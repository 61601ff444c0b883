/*
 * Applies socket messages to a real QueryClient and reads the cached conversations back by key.
 * Every test starts from the same small cache: a friends list and three conversations, of which
 * Ali has both views and Sara only the support one. The viewer passed in decides which copies may
 * change, so the tests run the same kind of message as a normal user and as staff. The last test
 * adds a running request, to cover a message that arrives before a conversation has any data.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { beforeEach, expect, it, vi } from 'vitest';
import {
  addDirectMessage,
  markMessagesSeen,
  patchPresence,
  removeDirectMessage,
  replaceDirectMessage,
} from './threadCache.ts';

const me = { id: 'me', role: 'normal' } as const;
const admin = { id: 'admin', role: 'admin' } as const;
const lastSeenAt = '2026-01-01T10:00:00.000Z';

/**
 * The minute fills a single digit of the time, so it must stay between 0 and 9: 3 gives 10:03.
 */
const message = (id: string, senderId: string, receiverId: string, minute = 0) => ({
  id,
  senderId,
  receiverId,
  message: id,
  isSeen: false,
  createdAt: `2026-01-01T10:0${minute}:00.000Z`,
});

let cache: QueryClient;

const thread = (friendId: string, view = 'direct') => ['direct-chat', friendId, view];
const idsIn = (friendId: string, view?: string) =>
  cache.getQueryData<{ messages: { id: string }[] }>(thread(friendId, view))?.messages.map(({ id }) => id);

beforeEach(() => {
  cache = new QueryClient();
  const friend = { id: 'ali', isOnline: true, lastSeenAt };
  cache.setQueryData(['friends'], [friend, { id: 'sara', isOnline: false, lastSeenAt: null }]);
  for (const [friendId, view] of [
    ['ali', 'direct'],
    ['ali', 'support'],
    ['sara', 'support'],
  ] as const) {
    cache.setQueryData(thread(friendId, view), {
      friend,
      messages: [message('old', 'me', 'ali')],
      hasMore: false,
    });
  }
});

it('adds a message once, and only to conversations that are cached', () => {
  addDirectMessage(cache, me, message('new', 'ali', 'me'));
  // The second call carries an id that is already in the list, so the conversation stays as it is.
  addDirectMessage(cache, me, message('new', 'ali', 'me'));
  expect(idsIn('ali')).toEqual(['old', 'new']);
  expect(idsIn('ali', 'support')).toEqual(['old', 'new']);
  expect(idsIn('sara', 'support')).toEqual(['old']);
  // No conversation with this user is cached, and adding a message must not create one holding
  // just that message.
  addDirectMessage(cache, me, message('other', 'stranger', 'me'));
  expect(idsIn('stranger')).toBeUndefined();
});

it('shows staff what others write', () => {
  const between = message('new', 'ali', 'sara');
  // This viewer is neither sender nor receiver and has no staff role, so no cached list may
  // change.
  addDirectMessage(cache, me, between);
  expect(idsIn('ali', 'support')).toEqual(['old']);
  addDirectMessage(cache, admin, between);
  expect(idsIn('ali', 'support')).toEqual(['old', 'new']);
  expect(idsIn('sara', 'support')).toEqual(['old', 'new']);
});

it('marks only my own messages up to the seen time', () => {
  const messages = [
    message('early', 'me', 'ali', 1),
    message('theirs', 'ali', 'me', 1),
    message('late', 'me', 'ali', 3),
  ];
  cache.setQueryData(thread('ali'), { friend: {}, messages, hasMore: false });
  markMessagesSeen(cache, me, { friendId: 'ali', seenAt: '2026-01-01T10:02:00.000Z' });
  const seen = cache.getQueryData<{ messages: { isSeen: boolean }[] }>(thread('ali'));
  expect(seen?.messages.map(({ isSeen }) => isSeen)).toEqual([true, false, false]);
  markMessagesSeen(cache, me, { friendId: 'ali', seenAt: '2026-01-01T10:02:00.000Z' });
  // The check is on identity: a repeated receipt finds nothing left to mark and must keep the same
  // object.
  expect(cache.getQueryData(thread('ali'))).toBe(seen);
});

it('changes and removes in place: my view by the other party, staff views by both', () => {
  replaceDirectMessage(cache, me, { ...message('old', 'me', 'ali'), message: 'edited' });
  expect(cache.getQueryData(thread('ali'))).toMatchObject({ messages: [{ message: 'edited' }] });
  expect(cache.getQueryData(thread('ali', 'support'))).toMatchObject({ messages: [{ message: 'old' }] });
  // The admin is no party to this message, so both support copies lose it while the direct
  // conversation with Ali keeps its own.
  removeDirectMessage(cache, admin, message('old', 'ali', 'sara'));
  expect([idsIn('ali'), idsIn('ali', 'support'), idsIn('sara', 'support')]).toEqual([['old'], [], []]);
});

it('patches presence and leaves the list alone when nobody in it changed', () => {
  const before = cache.getQueryData(['friends']);
  patchPresence(cache, { userId: 'stranger', isOnline: true, lastSeenAt: null });
  expect(cache.getQueryData(['friends'])).toBe(before);
  patchPresence(cache, { userId: 'ali', isOnline: false, lastSeenAt: null });
  expect(cache.getQueryData(['friends'])).toMatchObject([
    { isOnline: false, lastSeenAt: null },
    { id: 'sara' },
  ]);
  expect(cache.getQueryData(thread('ali'))).toMatchObject({ friend: { isOnline: false } });
});

it('a message that overtakes the first answer of an opening conversation is loaded', async () => {
  const answers = [[], ['new']];
  const observer = new QueryObserver(cache, {
    queryKey: thread('mina'),
    queryFn: async () => {
      // The answer is picked before the delay, as if the server had read its messages before the
      // new one was stored.
      const ids = answers.shift() ?? [];
      await new Promise((resolve) => setTimeout(resolve, 5));
      return { friend: {}, messages: ids.map((id) => message(id, 'mina', 'me')), hasMore: false };
    },
  });
  // Subscribing starts the first request. It has to come before the message is added, since only a
  // query that is fetching without data is loaded again.
  const stop = observer.subscribe(() => {});
  addDirectMessage(cache, me, message('new', 'mina', 'me'));
  await vi.waitFor(() => expect(idsIn('mina')).toEqual(['new']));
  stop();
});
