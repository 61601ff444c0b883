/*
 * Runs the push worker's script in a bare context whose `self` has only the members given here,
 * and keeps the handlers it registers by event name. `dispatch` calls such a handler as the
 * browser would and waits for the work it announces. The tests then check which notification was
 * shown, or which page was opened or told.
 */
import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { beforeEach, describe, expect, it, vi } from 'vitest';

/* Runs the service worker as browsers do: as a script without a page. */

interface WorkerEvent {
  waitUntil: (work: Promise<void>) => void;
  data?: { json: () => unknown };
  notification?: { close: () => void; data?: object };
}

const handlers: Record<string, (event: WorkerEvent) => void> = {};
const showNotification = vi.fn(async () => undefined);
const openWindow = vi.fn(async () => undefined);
/**
 * Read anew at each matchAll call, so a test can replace the list after the script has run.
 */
let pages: object[] = [];

// The script runs once, and its handlers serve all tests. Its path is relative to the directory
// the tests are started from.
runInNewContext(readFileSync('public/push-worker.js', 'utf8'), {
  self: {
    addEventListener: (name: string, handler: (event: WorkerEvent) => void) => {
      handlers[name] = handler;
    },
    registration: { showNotification },
    clients: { matchAll: async () => pages, openWindow },
  },
});

async function dispatch(name: string, event: Omit<WorkerEvent, 'waitUntil'>) {
  let work: Promise<void> | undefined;
  handlers[name]?.({
    ...event,
    // Handlers return nothing, so this promise is the only way to know when their work is done.
    waitUntil: (promise) => {
      work = promise;
    },
  });
  await work;
}

beforeEach(() => {
  vi.clearAllMocks();
  pages = [];
});

describe('a push', () => {
  const broken = () => {
    throw new SyntaxError('not JSON');
  };
  const plain = { body: 'پیام جدید', data: { type: 'direct-message', friendId: '' } };
  // A push that cannot be read still shows a notification, with the app's name as its title.
  // Missing fields are filled in: without a type it counts as a direct message, and a new member
  // without a body gets the standard text.
  it.each([
    ['without data', undefined, 'نوارو', plain],
    ['that is no JSON', { json: broken }, 'نوارو', plain],
    ['that says nothing', { json: () => null }, 'نوارو', plain],
    [
      'of a message',
      { json: () => ({ title: 'سارا', body: 'سلام', friendId: 'a', tag: 'dm:a' }) },
      'سارا',
      { body: 'سلام', tag: 'dm:a', renotify: true, data: { type: 'direct-message', friendId: 'a' } },
    ],
    [
      'of a new member',
      { json: () => ({ type: 'staff-new-member', title: 'رضا' }) },
      'رضا',
      { body: 'عضو جدید', data: { type: 'staff-new-member', friendId: '' } },
    ],
  ])('%s is shown', async (_case, data, title, options) => {
    await dispatch('push', { data });
    expect(showNotification).toHaveBeenCalledExactlyOnceWith(title, {
      dir: 'rtl',
      lang: 'fa',
      icon: '/icons/icon-192.png',
      badge: '/icons/icon-192.png',
      ...options,
    });
  });
});

describe('a tap', () => {
  // The id is encoded in the path, so the slash in "../x" cannot lead to another page; the message
  // to an open page carries it unchanged.
  it.each([
    [undefined, '/chat', { type: 'open-direct-chat', friendId: '' }],
    [{ type: 'direct-message', friendId: 'a' }, '/chat/a', { type: 'open-direct-chat', friendId: 'a' }],
    [{ friendId: '../x' }, '/chat/..%2Fx', { type: 'open-direct-chat', friendId: '../x' }],
    [{ type: 'staff-new-member', friendId: '' }, '/', { type: 'open-staff-panel' }],
  ])('on %o opens %s, or tells an open page', async (data, path, message) => {
    const close = vi.fn();
    await dispatch('notificationclick', { notification: { close, data } });
    expect(close).toHaveBeenCalledOnce();
    expect(openWindow).toHaveBeenCalledExactlyOnceWith(path);

    const page = { focus: vi.fn(async () => undefined), postMessage: vi.fn() };
    // The first page cannot be focused, so the worker has to pick the second.
    pages = [{ postMessage: vi.fn() }, page];
    await dispatch('notificationclick', { notification: { close, data } });
    expect(page.postMessage).toHaveBeenCalledExactlyOnceWith(message);
    expect(page.focus).toHaveBeenCalledOnce();
    // Still the one call from the first tap: telling an open page opens no further window.
    expect(openWindow).toHaveBeenCalledOnce();
  });
});
