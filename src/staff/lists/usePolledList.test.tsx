// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { EtagList } from '#core/rest/listVersion.ts';
import { usePolledList } from './usePolledList.ts';

// Without this flag React warns about updates that are wrapped in `act`.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

let root: Root;
let isServerUp: boolean;

/** The server's list never changes. */
const load = async (_token: string, etag: string | null): Promise<EtagList<string>> => {
  if (!isServerUp) throw new Error('no connection');
  // Asking with 'v1' brings no rows, so only a request without an etag can bring 'room' back.
  return { items: etag === 'v1' ? [] : ['room'], etag: 'v1', notModified: etag === 'v1' };
};

function Tab({ isActive }: { isActive: boolean }) {
  return (
    usePolledList({ load, isActive, fallbackError: 'failed', emptiesOnFailure: true }).rows.join() || 'none'
  );
}

/**
 * The async `act` also waits for the answer of the load that the render starts.
 */
const show = (isActive: boolean) => act(async () => root.render(<Tab isActive={isActive} />));

beforeEach(() => {
  vi.useFakeTimers();
  isServerUp = true;
  document.body.innerHTML = '<div></div>';
  root = createRoot(document.body.children[0] as HTMLDivElement);
});
afterEach(async () => {
  // Unmounting comes first, so that the poll's interval is cleared while the fake timers that made
  // it are still in place.
  await act(async () => root.unmount());
  vi.useRealTimers();
});

test('a list that a failure has emptied comes back with the next poll, although it is unchanged', async () => {
  await show(true);
  expect(document.body.textContent).toBe('room');
  // Only a new visit makes a first load, and only a failing first load empties the rows; failed
  // polls are ignored.
  await show(false);
  isServerUp = false;
  await show(true);
  expect(document.body.textContent).toBe('none');
  isServerUp = true;
  // One poll interval passes. The failure has reset the etag to null, so this poll gets the whole
  // list.
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(document.body.textContent).toBe('room');
});
