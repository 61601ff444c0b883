// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { FriendRecord } from '#rules/records/social.ts';
import { settingsStore } from '../settings/store.ts';
import {
  ensureMessageNotificationPermission,
  isViewingDirectChat,
  showDirectMessageNotification,
  showStaffNewMemberNotification,
} from './messageNotifications.ts';

const shown = vi.fn();
/**
 * Stands in for the browser's class: the constructor reports to `shown`, and `last` lets a test
 * call `onclick` as a tap would.
 */
class FakeNotification {
  static permission = 'granted';
  /**
   * An answer set with mockResolvedValue outlives clearAllMocks, so tests that start from
   * "default" set their own.
   */
  static requestPermission = vi.fn(async () => FakeNotification.permission);
  static last: FakeNotification;
  onclick?: () => void;
  close = vi.fn();
  constructor(title: string, options: object) {
    shown(title, options);
    FakeNotification.last = this;
  }
}

const friend: FriendRecord = {
  id: 'a',
  userId: '123456789012',
  fullName: ' سارا ',
  avatarUrl: null,
  role: 'normal',
  showStaffBadge: false,
  isInGame: false,
  isOnline: true,
  lastSeenAt: null,
  unreadCount: 0,
  lastMessage: null,
  createdAt: '',
};
const onOpenChat = vi.fn();
const notify = (message: string, friends?: FriendRecord[]) =>
  showDirectMessageNotification({ senderId: 'a', message, friends, onOpenChat });

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(window, 'focus').mockImplementation(() => undefined);
  FakeNotification.permission = 'granted';
  vi.stubGlobal('Notification', FakeNotification);
  // The settings store is shared by all tests here, and one of them switches notifications off.
  settingsStore.getState().setNotificationsEnabled(true);
});
afterEach(() => {
  vi.unstubAllGlobals();
  delete window.NuvaroAndroid;
  delete window.NuvaroNative;
});

// The name is trimmed; an empty one gives way to the user id, and an unknown sender to a general
// title. A blank body gets a general text, and an image token is shown as the word for a photo.
it.each([
  ['سلام', [friend], 'سارا', 'سلام'],
  ['  ', [{ ...friend, fullName: '' }], '123456789012', 'پیام جدید'],
  ['[CHAT_IMAGE:http://localhost/Nuvaro/chat_upload/a.jpg]', undefined, 'پیام جدید', 'عکس'],
])('tells of the message %o', async (message, friends, title, body) => {
  await notify(message, friends);
  expect(shown).toHaveBeenCalledExactlyOnceWith(
    title,
    expect.objectContaining({ body, tag: 'dm:a', renotify: true, dir: 'rtl', lang: 'fa' }),
  );
  FakeNotification.last.onclick?.();
  expect(onOpenChat).toHaveBeenCalledExactlyOnceWith('a');
  expect(FakeNotification.last.close).toHaveBeenCalledOnce();
});

it('stays silent when switched off, also inside the app', async () => {
  settingsStore.getState().setNotificationsEnabled(false);
  await notify('سلام');
  const showMessageNotification = vi.fn();
  // From here on the notices go to the bridge, so `shown` must stay untouched to the end.
  window.NuvaroNative = { getPlatform: () => 'android' };
  window.NuvaroAndroid = { showMessageNotification };
  await notify('سلام');
  expect(showMessageNotification).not.toHaveBeenCalled();
  settingsStore.getState().setNotificationsEnabled(true);
  await notify('سلام', [friend]);
  await showStaffNewMemberNotification({ fullName: ' ', onOpen: vi.fn() });
  // The third argument is the friend's id, which is empty for a new member. The blank name is
  // replaced within the title.
  expect(showMessageNotification.mock.calls).toEqual([
    ['سارا', 'سلام', 'a'],
    ['کاربر جدید عضو نوارو شد ✅', 'عضو جدید', ''],
  ]);
  expect(shown).not.toHaveBeenCalled();
});

// A refusal is not followed by another question. "default" leads to one question, and its answer
// decides whether this same message is still shown. Where navigator.userActivation is missing, the
// page counts as tapped, so asking is allowed.
it.each([
  ['denied', 'denied', 0, 0],
  ['default', 'denied', 1, 0],
  ['default', 'granted', 1, 1],
])('with the permission %s that becomes %s', async (before, after, asked, notices) => {
  FakeNotification.permission = before;
  FakeNotification.requestPermission.mockResolvedValue(after);
  await notify('سلام');
  expect(FakeNotification.requestPermission).toHaveBeenCalledTimes(asked);
  expect(shown).toHaveBeenCalledTimes(notices);
});

it('asks at the first tap after a start, unless the session has ended before', async () => {
  FakeNotification.permission = 'default';
  FakeNotification.requestPermission.mockResolvedValue('granted');
  // With isActive false, both calls below wait for a click instead of asking.
  const activation = { isActive: false };
  Object.defineProperty(navigator, 'userActivation', { value: activation, configurable: true });
  const [lasting, ended] = [new AbortController(), new AbortController()];
  const answers = [lasting, ended].map(({ signal }) => ensureMessageNotificationPermission(signal));
  // A message that arrives before the tap must not ask either; it is simply not shown.
  await notify('سلام');
  // The abort ends the wait as a click would, so the code looks at the signal again and returns
  // false without asking.
  ended.abort();
  expect(await answers[1]).toBe(false);
  expect(FakeNotification.requestPermission).not.toHaveBeenCalled();
  activation.isActive = true;
  document.body.click();
  expect(await answers[0]).toBe(true);
  expect(FakeNotification.requestPermission).toHaveBeenCalledOnce();
  // The property sits on the navigator that later tests share, where it would keep its value.
  Reflect.deleteProperty(navigator, 'userActivation');
});

it('goes through the push worker where a page may not notify', async () => {
  const showNotification = vi.fn(async () => undefined);
  const serviceWorker = { getRegistration: async () => ({ showNotification }) };
  Object.defineProperty(navigator, 'serviceWorker', { value: serviceWorker, configurable: true });
  // Phone browsers throw like this when a page constructs a notification; that error leads to the
  // service worker.
  shown.mockImplementation(() => {
    throw new TypeError('Illegal constructor');
  });
  await notify('سلام', [friend]);
  expect(showNotification).toHaveBeenCalledExactlyOnceWith(
    'سارا',
    expect.objectContaining({ tag: 'dm:a', data: { type: 'direct-message', friendId: 'a' } }),
  );
  // clearAllMocks keeps implementations, so without this reset the constructor would go on
  // throwing in later tests.
  shown.mockReset();
});

// One trailing slash is ignored, but the rest must match in full: "/chat/ab" starts like the chat
// of "a" and is another one.
it.each([
  ['/chat/a', true],
  ['/chat/a/', true],
  ['/chat/ab', false],
  ['/chat/a/b', false],
  ['/chat', false],
])('%s shows the chat: %s', (path, isViewing) => {
  expect(isViewingDirectChat(path, 'a')).toBe(isViewing);
});
