/*
 * Stops the clock at a fixed instant, so that ages are exact, and checks the presence texts and
 * the sort order against it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatLastSeen, formatLastSeenShort, formatPresenceText, sortByPresence } from './presence.ts';

const now = Date.parse('2025-06-01T12:00:00Z');
const ago = (seconds: number) => new Date(now - seconds * 1000).toISOString();

beforeEach(() => {
  vi.useFakeTimers({ now });
});
afterEach(() => {
  vi.useRealTimers();
});

// The rows sit at the limits: 59 seconds is still under a minute, 60 is one minute. A time 90
// seconds in the future counts as age 0, yet the short label shows at least 1 S. Eight days are
// capped at 7 in the long text only.
test.each([
  [-90, 'همین الان', '1 S'],
  [59, 'همین الان', '59 S'],
  [60, '1 دقیقه پیش', '1 M'],
  [3 * 3600, '3 ساعت پیش', '3 H'],
  [8 * 86_400, '7 روز پیش', '8 D'],
])('seen %d seconds ago', (seconds, long, short) => {
  expect(formatLastSeen(ago(seconds), false)).toBe(long);
  expect(formatLastSeenShort(ago(seconds), false).label).toBe(short);
});

test('users without a valid time are offline, and only online users play', () => {
  expect(formatLastSeen(null, false)).toBe('آفلاین');
  expect(formatLastSeenShort('yesterday', false)).toEqual({ label: 'Offline', unit: 'offline' });
  // The game flag is ignored for someone offline, who gets the last-seen text instead.
  expect(formatPresenceText(ago(60), false, true)).toBe('1 دقیقه پیش');
  expect(formatPresenceText(ago(60), true, true)).toBe('در حال بازی کردن...');
});

test('online users come first, then the latest seen, and the never seen keep their order', () => {
  const users = [
    { name: 'never', isOnline: false, lastSeenAt: null },
    { name: 'invalid', isOnline: false, lastSeenAt: 'x' },
    { name: 'old', isOnline: false, lastSeenAt: ago(900) },
    { name: 'here', isOnline: true, lastSeenAt: ago(9000) },
    { name: 'new', isOnline: false, lastSeenAt: ago(9) },
    { name: 'just here', isOnline: true, lastSeenAt: ago(1) },
  ];
  expect(sortByPresence(users).map((user) => user.name)).toEqual([
    'just here',
    'here',
    'new',
    'old',
    'never',
    'invalid',
  ]);
  // The input array must keep its order, since sorting returns a new one.
  expect(users[0]?.name).toBe('never');
});
