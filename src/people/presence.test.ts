import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { formatPresenceText } from './presence.ts';

const now = Date.parse('2026-03-01T12:00:00.000Z');

beforeEach(() => vi.useFakeTimers({ now }));
afterEach(() => vi.useRealTimers());

const ago = (minutes: number) => new Date(now - minutes * 60_000).toISOString();

it.each([
  [ago(9), true, false, 'آنلاین'],
  [ago(9), true, true, 'درحال بازی کردن...'],
  [ago(9), false, true, '9 دقیقه پیش'],
  [ago(0.5), false, false, 'همین الان'],
  [ago(59.9), false, false, '59 دقیقه پیش'],
  [ago(23 * 60), false, false, '23 ساعت پیش'],
  [ago(24 * 60), false, false, '1 روز پیش'],
  [ago(40 * 24 * 60), false, false, '7 روز پیش'],
  [null, false, false, 'آفلاین'],
  ['yesterday', false, false, 'آفلاین'],
])('last seen %s, online %s, in a game %s: %s', (lastSeenAt, isOnline, isInGame, text) => {
  expect(formatPresenceText(lastSeenAt, isOnline, isInGame)).toBe(text);
});
