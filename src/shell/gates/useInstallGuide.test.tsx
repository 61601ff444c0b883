// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import type { SessionStatus } from '#core/session/sessionState.ts';
import { useInstallGuide } from './useInstallGuide.ts';

// The hook starts its timer only in an iOS browser outside the native shell, so both answers are
// fixed here.
vi.mock('#media/platform.ts', () => ({ isIosBrowser: () => true, isNativeShell: () => false }));

let close = () => {};
function Shell({ status, isBlocked }: { status: SessionStatus; isBlocked: boolean }) {
  const guide = useInstallGuide(status, isBlocked);
  // Handed out on every render so that the test can close the guide from outside the component.
  close = guide.close;
  return guide.isOpen ? 'guide' : 'app';
}

it('suggests the home screen once after each sign-in, not after an update was put off', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const page = document.createElement('div');
  const root = createRoot(page);
  const show = async (status: SessionStatus, isBlocked = false) => {
    await act(async () => root.render(<Shell status={status} isBlocked={isBlocked} />));
    // Moves past the hook's 600 ms delay, so a timer started by this render has fired before the
    // text is read.
    await act(async () => vi.advanceTimersByTime(1000));
    return page.textContent;
  };
  // A blocked render records the status but starts no timer; the next one, unblocked, does.
  expect(await show('authenticated', true)).toBe('app');
  expect(await show('authenticated')).toBe('guide');
  await act(async () => close());
  expect(await show('authenticated', true)).toBe('app');
  expect(await show('authenticated')).toBe('app');
  expect(await show('anonymous')).toBe('guide');
  await act(async () => root.unmount());
  vi.useRealTimers();
});
