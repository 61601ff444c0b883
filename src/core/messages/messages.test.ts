// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  clearPendingRoomLeave,
  isPendingRoomLeave,
  markPendingRoomLeave,
  readPendingRoomLeave,
} from '../pendingRoomLeave.ts';
import { dailyLimitDialogStore } from '../rest/dailyLimit.ts';
import { messageOf } from './messageOf.ts';
import { removeToast, showToast, toastStore } from './toastStore.ts';
import { translateServerMessage } from './translateServerMessage.ts';

describe('translateServerMessage', () => {
  // The text is trimmed before the lookup, so a blank message becomes empty. A pattern must match
  // the whole message: without "or fewer" the 200-character text comes back as it was.
  // "constructor" is a property name objects inherit and must not be taken for a translation. The
  // last row is translated line by line, and its Persian line passes through.
  it.each([
    ['  Room is full ', 'اتاق پر است'],
    ['Message must be 200 characters or fewer', 'پیام باید حداکثر 200 کاراکتر باشد'],
    ['Name must be at most 30 characters', 'نام باید حداکثر 30 کاراکتر باشد'],
    ['Message must be 200 characters', 'Message must be 200 characters'],
    ['constructor', 'constructor'],
    ['  ', ''],
    ['Room is full\nشهر\nCity is required', 'اتاق پر است\nشهر\nانتخاب شهر لازم است'],
  ])('%s', (message, shown) => {
    expect(translateServerMessage(message)).toBe(shown);
  });
});

// Only an Error gives a text: the bare string falls back although its words have a translation.
// Error(' ') trims to an empty text, which also yields the fallback.
it.each([
  [new Error(' Internal server error'), 'مشکلی در سرور پیش آمد. کمی بعد دوباره تلاش کنید.'],
  [new Error('Request failed'), 'درخواست ناموفق بود'],
  [new Error('اتاق بسته است'), 'اتاق بسته است'],
  [new Error(' '), 'fallback'],
  ['Room is full', 'fallback'],
])('the text of failure %s', (failure, shown) => {
  expect(messageOf(failure, 'fallback')).toBe(shown);
});

describe('toasts', () => {
  beforeEach(() => {
    // The store lives as long as the module, so toasts would leak into the next test. setState
    // merges, which keeps the store's actions.
    toastStore.setState({ toasts: [] });
    dailyLimitDialogStore.getState().close();
  });

  it('are shown each on its own, translated', () => {
    showToast('Room is full');
    showToast('Room is full', 'info', 500);
    const [first, second] = toastStore.getState().toasts;
    expect(first).toMatchObject({ message: 'اتاق پر است', type: 'error' });
    expect(second).toMatchObject({ type: 'info', durationMs: 500 });
    removeToast(first?.id ?? '');
    expect(toastStore.getState().toasts).toEqual([second]);
  });

  it('leave the daily limit to its dialog', () => {
    const text = 'به سقف ۱۰ بازی روزانه رسیده‌اید';
    showToast(text);
    expect(toastStore.getState().toasts).toEqual([]);
    expect(dailyLimitDialogStore.getState().dialog).toBe('limit');
    // Only errors are checked against the daily limit; the same text as info becomes an ordinary
    // toast.
    showToast(text, 'info');
    expect(toastStore.getState().toasts).toHaveLength(1);
  });
});

describe('pending room leave', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    sessionStorage.clear();
  });
  afterEach(() => vi.useRealTimers());

  it('holds for one room and fifteen seconds', () => {
    markPendingRoomLeave('a');
    expect([isPendingRoomLeave('a'), isPendingRoomLeave('b')]).toEqual([true, false]);
    // Clearing for room b must leave the marker of room a in place.
    clearPendingRoomLeave('b');
    vi.advanceTimersByTime(14_999);
    expect(isPendingRoomLeave('a')).toBe(true);
    // This completes 15,000 ms, the first moment at which the marker no longer counts; reading it
    // then also removes it from storage.
    vi.advanceTimersByTime(1);
    expect(readPendingRoomLeave()).toBeNull();
    expect(sessionStorage).toHaveLength(0);
  });

  // The first text fails to parse; the other two are valid JSON but no marker.
  it.each(['{', 'null', '7'])('drops the broken marker %s', (text) => {
    sessionStorage.setItem('nuvaro:pending-room-leave', text);
    expect(readPendingRoomLeave()).toBeNull();
    expect(sessionStorage).toHaveLength(0);
  });
});
