import { createStore } from 'zustand/vanilla';
import { isConnected } from '#core/channel.ts';
import { classifyAuthError } from '#core/credentials/classifyAuthError.ts';
import type { AuthErrorKind } from '#core/credentials/deviceAuthError.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { sessionStore } from '#core/session/store.ts';

interface SessionErrorState {
  isOpen: boolean;
  kind: AuthErrorKind;
  message: string;
  /** When a retry is allowed, milliseconds since the epoch; 0 for at once. */
  retryAt: number;
}

const lostSessionText = 'شما آفلاین هستید و یا شخص دیگری وارد اکانت شما شده است.';
const defaultRetryAfterSeconds = 10;

export const sessionErrorStore = createStore<SessionErrorState>()(() => ({
  isOpen: false,
  kind: 'network',
  message: lostSessionText,
  retryAt: 0,
}));

export const closeSessionError = () => sessionErrorStore.setState({ isOpen: false, retryAt: 0 });

/** Handles errors that concern the whole session: with a toast and a sign-out, or with a blocking dialog. */
export function handleSessionError(error: unknown) {
  const { kind, message, retryAfter } = classifyAuthError(error, lostSessionText);
  const { status, setAnonymous } = sessionStore.getState();
  if (kind === 'session_invalid') {
    closeSessionError();
    if (status !== 'authenticated') return;
    showToast(message, 'error', 6500);
    setAnonymous();
    return;
  }
  if (status === 'anonymous' && kind !== 'network' && kind !== 'rate_limit') {
    closeSessionError();
    return;
  }
  // A request was lost, but the server can be reached: nothing that a running match has to be covered for.
  if (kind === 'network' && isConnected()) return;
  const retryAt = kind === 'rate_limit' ? Date.now() + (retryAfter ?? defaultRetryAfterSeconds) * 1000 : 0;
  sessionErrorStore.setState({ isOpen: true, kind, message, retryAt });
}
