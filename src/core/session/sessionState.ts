import type { OtpChallenge, PendingRegistration } from '#runtime/rules/records/account.ts';
import type { UserRecord } from '#runtime/rules/records/user.ts';
import { classifyAuthError } from '../credentials/classifyAuthError.ts';
import type { AuthErrorKind } from '../credentials/deviceAuthError.ts';
import { ApiError } from '../rest/apiError.ts';
import { computeTimeoutBlock, normalizeUser, type TimeoutBlock } from './userRecord.ts';

export type SessionStatus = 'idle' | 'loading' | 'anonymous' | 'authenticated';

export interface SessionData {
  user: UserRecord | null;
  token: string | null;
  /** "idle" only until the session is first restored. */
  status: SessionStatus;
  /** As the server or the client worded it: translate it where it is drawn. */
  error: string | null;
  errorKind: AuthErrorKind | null;
  /** Seconds. */
  errorRetryAfter: number | null;
  timeoutBlock: TimeoutBlock | null;
  pendingChallenge: OtpChallenge | null;
  pendingRegistration: PendingRegistration | null;
  /** A staff member acts as a bot. */
  isImpersonating: boolean;
}

/** What an action may do to the store. */
export interface SessionAccess {
  get: () => SessionData;
  set: (change: Partial<SessionData>) => void;
}

export const noError = { error: null, errorKind: null, errorRetryAfter: null } satisfies Partial<SessionData>;

export const signedOutState = {
  status: 'anonymous',
  user: null,
  token: null,
  timeoutBlock: null,
  pendingChallenge: null,
  pendingRegistration: null,
  isImpersonating: false,
  ...noError,
} satisfies SessionData;

export const buildAuthenticatedState = (
  user: UserRecord,
  token: string,
  isImpersonating = false,
): SessionData => ({
  ...signedOutState,
  status: 'authenticated',
  user: normalizeUser(user),
  token,
  timeoutBlock: computeTimeoutBlock(user),
  isImpersonating,
});

export interface SessionErrorInfo {
  message: string;
  kind: AuthErrorKind;
  /** Seconds that the server named; null when it named none. */
  retryAfter: number | null;
}

export function classifySessionError(error: unknown, fallbackText: string): SessionErrorInfo {
  const { kind, message } = classifyAuthError(error, fallbackText);
  if (error instanceof ApiError && error.retryAfter) return { kind, message, retryAfter: error.retryAfter };
  const named = error instanceof Error ? /Try again in (\d+)\s*seconds?/i.exec(error.message) : null;
  return { kind, message, retryAfter: named ? Number(named[1]) : null };
}

/**
 * Numbers the sessions of this page. Whoever waited for the server compares, so that a late answer never brings
 * back an account that was left meanwhile.
 */
let sessionNumber = 0;

/** Call it before the first step of every change of account, and again after a wait for the server. */
export const startNewSession = () => {
  sessionNumber += 1;
};

export function watchSession(): () => boolean {
  const watched = sessionNumber;
  return () => watched === sessionNumber;
}
