/*
 * Checks what `createPresence` tells and stores as sockets come and go, on a faked clock and an
 * in-memory store. Its `tell` appends to `news`, so a test can compare the messages in order,
 * while `seenAt` reads back the stored time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createAlarms } from '../alarms.ts';
import { createUser } from '../players/account.ts';
import { openStore, type Store } from '../store.ts';
import { createPresence, type Presence } from './presence.ts';

let store: Store;
let presence: Presence;
let userId: string;
let news: object[];
const seenAt = () => Date.parse(store.users.get(userId)?.lastSeenAt ?? '');

beforeEach(() => {
  // Comes first, so that the `Date.now` handed to the alarms and to presence below is the faked
  // one.
  vi.useFakeTimers({ now: 1_000_000 });
  store = openStore(':memory:');
  userId = createUser(store, Date.now(), { fullName: 'سارا' }).id;
  news = [];
  presence = createPresence(store, createAlarms(Date.now), Date.now, (_userId, told) => news.push(told));
});
afterEach(() => {
  presence.close();
  store.close();
  vi.useRealTimers();
});

test('a reload and a second tab are no news; leaving is, ten seconds later', () => {
  presence.connect(userId);
  presence.connect(userId);
  // One of two sockets remains, so no alarm is set; the next disconnect sets one, and the connect
  // 9 s later clears it.
  presence.disconnect(userId);
  vi.advanceTimersByTime(60_000);
  presence.disconnect(userId);
  vi.advanceTimersByTime(9000);
  presence.connect(userId);
  vi.advanceTimersByTime(60_000);
  expect(news).toMatchObject([{ isOnline: true }]);

  const leftAt = Date.now();
  presence.disconnect(userId);
  vi.advanceTimersByTime(9999);
  expect(presence.isOnline(userId)).toBe(true);
  vi.advanceTimersByTime(1);
  expect(presence.isOnline(userId)).toBe(false);
  // The time told is that of the disconnect, not of the alarm ten seconds later.
  expect(news[1]).toEqual({ userId, isOnline: false, lastSeenAt: new Date(leftAt).toISOString() });
  expect(seenAt()).toBe(leftAt);
});

test('when the server stops, whoever is there was seen until then', () => {
  presence.connect(userId);
  vi.advanceTimersByTime(5000);
  presence.close();
  expect(seenAt()).toBe(1_005_000);
});
