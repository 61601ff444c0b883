// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '#core/messages/toastStore.ts';
import { sessionStore } from '#core/session/store.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { ShareToFriendsSheet } from './ShareToFriendsSheet.tsx';

/**
 * Vitest moves vi.mock calls above the imports, so what their factories use has to come from
 * vi.hoisted. Each call of newId counts on, 'id 1', 'id 2', so two equal ids prove that one was
 * reused.
 */
const { newId, post } = vi.hoisted(() => {
  let count = 0;
  return { post: vi.fn(), newId: () => `id ${++count}` };
});
vi.mock('#core/rest/chat.ts', () => ({ postChatMessages: post, createMessageId: newId }));
// Avatar frames are drawn into a canvas, which jsdom has not.
vi.mock('#people/avatar/UserAvatar.tsx', () => ({ UserAvatar: () => null }));
vi.mock('#ui/buttons/clickSound.ts', () => ({ playClickSound: () => {} }));

const friendOf = (id: string, userId: string): FriendRecord => ({
  id,
  userId,
  fullName: id,
  avatarUrl: null,
  role: 'normal',
  showStaffBadge: false,
  isOnline: false,
  isInGame: false,
  lastSeenAt: null,
  unreadCount: 0,
  lastMessage: null,
  createdAt: '2026-01-01T00:00:00Z',
});

/**
 * With endless freshness the seeded list is never fetched again on mount. The cache is shared by
 * the tests, hence the new seed before each of them.
 */
const cache = new QueryClient({
  defaultOptions: { queries: { staleTime: Number.POSITIVE_INFINITY, retry: false } },
});
let root: Root;

/**
 * Rendering into the same root keeps the sheet mounted, so a new message or open value reaches it
 * as a change of props.
 */
const show = (message: string, open = true) =>
  act(async () =>
    root.render(
      <QueryClientProvider client={cache}>
        <ShareToFriendsSheet open={open} onClose={() => {}} message={message} excludeFriendId="reza" />
      </QueryClientProvider>,
    ),
  );

const sendButtons = () => [...document.querySelectorAll<HTMLButtonElement>('li .raised[type=button]')];
const texts = () => sendButtons().map(({ textContent }) => textContent);
/**
 * The index follows the rows as shown at that moment: 0 is mina and 1 is ali.
 */
const tap = (index: number) => act(async () => sendButtons()[index]?.click());

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  sessionStore.setState({ status: 'authenticated', token: 'token' });
  // Support and the excluded reza have to drop out, which leaves two rows of the four.
  cache.setQueryData(
    ['friends'],
    [
      friendOf('mina', '100000000002'),
      friendOf('support', supportUserId),
      friendOf('reza', '100000000003'),
      friendOf('ali', '100000000004'),
    ],
  );
  post.mockReset().mockResolvedValue({});
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await show('سلام');
});
afterEach(() => {
  act(() => root.unmount());
  document.body.replaceChildren();
  // The toast store outlives the component, so its toasts would leak into the next test.
  toastStore.setState({ toasts: [] });
});

test('each friend gets the message once, until the list opens again', async () => {
  expect(document.querySelector('ul')?.textContent).toMatch(/mina.*ali/);
  expect(texts()).toEqual(['ارسال', 'ارسال']);
  // The first send is finished before the second tap, so here the row's mark has to stop the
  // repetition, not the check for a running send.
  await tap(1);
  await tap(1);
  expect(post.mock.calls).toEqual([['token', 'ali', 'سلام', expect.anything()]]);
  // The server lists the latest conversation first, but no row may move under a finger.
  await act(async () =>
    cache.setQueryData<FriendRecord[]>(['friends'], (friends) => friends && [...friends].reverse()),
  );
  expect(texts()).toEqual(['ارسال', 'ارسال شد']);
  // Closing alone keeps the marks; the opening after it gives the list a new key and with it an
  // empty set.
  await show('سلام', false);
  await show('سلام');
  expect(texts()).toEqual(['ارسال', 'ارسال']);
});

test('one message at a time; a late answer marks nobody for another message', async () => {
  let answer = () => {};
  post.mockReturnValueOnce(
    new Promise<void>((resolve) => {
      // Keeps the resolver outside the promise, so the test decides when the first send ends.
      answer = resolve;
    }),
  );
  await tap(0);
  await tap(1);
  expect(post).toHaveBeenCalledOnce();
  // The new message mounts a new list while the old request still runs; its answer then belongs to
  // a list that is gone.
  await show('خداحافظ');
  await act(async () => answer());
  expect(texts()).toEqual(['ارسال', 'ارسال']);
  // Possible again only because the late answer ended the running mutation.
  await tap(0);
  expect(post).toHaveBeenLastCalledWith('token', 'mina', 'خداحافظ', expect.anything());
});

test.each([
  [new Error('دوست پیدا نشد'), 'دوست پیدا نشد'],
  [new Error(''), 'اشتراک‌گذاری ناموفق بود'],
])('a refusal (%s) is shown, and the friend can be tried again', async (error, toast) => {
  post.mockRejectedValueOnce(error);
  await tap(0);
  expect(toastStore.getState().toasts).toMatchObject([{ message: toast, type: 'error' }]);
  // The rejection was set for one call, so this one falls back to the resolved default.
  await tap(0);
  expect(texts()).toEqual(['ارسال شد', 'ارسال']);
  // The first one may have arrived although it failed: the server knows it by its id.
  const [first, second] = post.mock.calls.map(([, , , options]) => options.id);
  expect(second).toBe(first);
});

test('an empty message goes to nobody', async () => {
  // Blank text counts as empty, since trimming ' \n' leaves nothing.
  await show(' \n');
  await tap(0);
  expect(post).not.toHaveBeenCalled();
  expect(toastStore.getState().toasts).toEqual([]);
});
