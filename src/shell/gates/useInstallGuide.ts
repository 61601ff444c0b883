import { useEffect, useState } from 'react';
import type { SessionStatus } from '#core/session/sessionState.ts';
import { isIosBrowser, isNativeShell } from '#media/platform.ts';

const delayMs = 600;

/** Suggests adding the app to the home screen in iOS browsers, again after every sign-in or sign-out. */
export function useInstallGuide(status: SessionStatus, isBlocked: boolean) {
  const [isOpen, setIsOpen] = useState(false);
  // The last status other than "loading", which also occurs when a code is requested: the guide must not reappear over
  // the code field.
  const [settled, setSettled] = useState<SessionStatus>('idle');
  if (status !== 'idle' && status !== 'loading' && status !== settled) setSettled(status);

  useEffect(() => {
    if (isBlocked || settled === 'idle' || isNativeShell() || !isIosBrowser()) return;
    const timer = setTimeout(() => setIsOpen(true), delayMs);
    return () => clearTimeout(timer);
  }, [isBlocked, settled]);

  return { isOpen, close: () => setIsOpen(false) };
}
