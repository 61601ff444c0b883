// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { keepDraft } from './keepDraft.ts';

/**
 * Acts like a new page load: a new store over the same slot. Stores opened earlier stay
 * subscribed, but write only when they change themselves.
 */
function openChat(owner: string) {
  const store = createStore(() => ({ text: '' }));
  keepDraft(store, 'room', owner, ({ text }) => (text ? { text } : null));
  return store;
}

beforeEach(() => sessionStorage.clear());
afterEach(() => vi.restoreAllMocks());

it('a draft waits for its owner until it is sent, and is gone once another one came', () => {
  const first = openChat('sara');
  first.setState({ text: 'سلام' });
  const second = openChat('sara');
  expect(second.getState().text).toBe('سلام');
  // Without text the draft is null, which removes the entry, so the next store finds nothing.
  second.setState({ text: '' });
  expect(openChat('sara').getState().text).toBe('');

  second.setState({ text: 'راز' });
  // Opening the slot as another owner already removes the entry, before anything is typed.
  expect(openChat('reza').getState().text).toBe('');
  expect(sessionStorage).toHaveLength(0);
});

it.each(['getItem', 'setItem', 'removeItem'] as const)('typing goes on when %s fails', (method) => {
  vi.spyOn(Storage.prototype, method).mockImplementation(() => {
    throw new DOMException('full or blocked');
  });
  const store = openChat('sara');
  // The first text reaches setItem and the empty one removeItem; getItem has already run when the
  // chat opened.
  for (const text of ['سلام', '']) {
    store.setState({ text });
    expect(store.getState().text).toBe(text);
  }
});
