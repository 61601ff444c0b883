// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sessionStore } from '#core/session/store.ts';
import { ProfileEditDialog } from './ProfileEditDialog.tsx';

// Empty lists keep the form off the network; the province and city fields play no part in these
// tests.
vi.mock('#core/rest/users.ts', () => ({
  getLocationsProvinces: async () => [],
  getLocationsProvinceCities: async () => [],
}));
// Left out together with its upload and gallery hooks, which would need more setup.
vi.mock('./OwnPictureSquare.tsx', () => ({ OwnPictureSquare: () => null }));
vi.mock('#ui/buttons/clickSound.ts', () => ({ playClickSound: () => {} }));

const close = vi.fn();
/**
 * Set when the form calls `updateProfile`, and ends that save when called. A test must therefore
 * save first, and then decides how long the save takes.
 */
let answer: () => void;
let root: Root;

const show = (open: boolean) =>
  act(async () => root.render(<ProfileEditDialog open={open} onClose={close} />));
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const save = () =>
  act(async () =>
    [...document.querySelectorAll('button')]
      .find((button) => button.textContent === 'ذخیره تغییرات')
      ?.click(),
  );

beforeEach(async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // Installed before the dialog is rendered, so that the form's closing timer runs on the fake
  // clock.
  vi.useFakeTimers();
  // jsdom has no layout.
  Element.prototype.scrollIntoView = () => {};
  close.mockReset();
  sessionStore.setState({
    updateProfile: () =>
      new Promise((resolve) => {
        answer = () => resolve(undefined as never);
      }),
  });
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await show(true);
});
afterEach(() => {
  // Comes before the real timers return, so that the form's cleanup clears its timer on the clock
  // that made it.
  act(() => root.unmount());
  document.body.replaceChildren();
  vi.useRealTimers();
});

test('closes a moment after the data were saved', async () => {
  await save();
  // Far longer than the closing delay: the delay counts from the end of the save, not from the
  // tap.
  await pass(5000);
  expect(close).not.toHaveBeenCalled();
  await act(async () => answer());
  expect(document.body.textContent).toContain('اطلاعات با موفقیت');
  await pass(1500);
  expect(close).toHaveBeenCalledOnce();
});

test('a save that ends after the dialog was closed does not close it again when it has been reopened', async () => {
  await save();
  await show(false);
  // Gives the closing dialog time to remove its form, so that reopening mounts a new one.
  await pass(1000);
  await show(true);
  await act(async () => answer());
  await pass(5000);
  expect(close).not.toHaveBeenCalled();
});

test('stays open for what is typed while it saves', async () => {
  await save();
  const bio = document.querySelector('textarea');
  await act(async () => {
    // React tracks values set through the element itself and would ignore the event as no change.
    // The prototype's own setter goes round that tracking.
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(bio, 'سلام');
    bio?.dispatchEvent(new Event('input', { bubbles: true }));
  });
  await act(async () => answer());
  await pass(5000);
  expect(close).not.toHaveBeenCalled();
  expect(bio?.value).toBe('سلام');
});
