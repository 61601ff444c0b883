import { useEffect, useState } from 'react';
import type { SessionStatus } from '#core/session/sessionState.ts';
import { isIosBrowser, isNativeShell } from '#runtime/media/platform.ts';

const delayMs = 600;

/** Offers the home screen to people in Apple's browser, again after every sign-in or sign-out. */
export function useInstallGuide(status: SessionStatus, isBlocked: boolean) {
  const [isOpen, setIsOpen] = useState(false);
  // Asking for a code passes through "loading": the guide must not come back over the code field.
  const [settled, setSettled] = useState<SessionStatus>('idle');
  if (status !== 'idle' && status !== 'loading' && status !== settled) setSettled(status);

  useEffect(() => {
    if (isBlocked || settled === 'idle' || isNativeShell() || !isIosBrowser()) return;
    const timer = setTimeout(() => setIsOpen(true), delayMs);
    return () => clearTimeout(timer);
  }, [isBlocked, settled]);

  return { isOpen, close: () => setIsOpen(false) };
}
