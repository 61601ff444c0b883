import type { OtpChallenge, PendingRegistration } from '#rules/records/account.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { classifyAuthError } from '../credentials/classifyAuthError.ts';
import type { AuthErrorKind } from '../credentials/deviceAuthError.ts';
import { ApiError } from '../rest/apiError.ts';
import { computeTimeoutBlock, normalizeUser, type TimeoutBlock } from './userRecord.ts';

export type SessionStatus = 'idle' | 'loading' | 'anonymous' | 'authenticated';

export interface SessionData {
  user: UserRecord | null;
  token: string | null;
  /** "idle" until the session is first restored. */
  status: SessionStatus;
  /** Message of the server or the client; translate it when rendering. */
  error: string | null;
  errorKind: AuthErrorKind | null;
  /** Seconds. */
  errorRetryAfter: number | null;
  timeoutBlock: TimeoutBlock | null;
  pendingChallenge: OtpChallenge | null;
  pendingRegistration: PendingRegistration | null;
  /** A staff member is acting as a bot. */
  isImpersonating: boolean;
}

/** The stored session has not been restored, because no answer has come yet or the server was out of reach. */
export const isSessionUndecided = ({ status, token }: Pick<SessionData, 'status' | 'token'>): boolean =>
  status === 'idle' || status === 'loading' || (status === 'anonymous' && token !== null);

/** Store access that the action creators receive. */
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
  /** Seconds from the server; null when it sent none. */
  retryAfter: number | null;
}

export function classifySessionError(error: unknown, fallbackText: string): SessionErrorInfo {
  const { kind, message } = classifyAuthError(error, fallbackText);
  if (error instanceof ApiError && error.retryAfter) return { kind, message, retryAfter: error.retryAfter };
  const named = error instanceof Error ? /Try again in (\d+)\s*seconds?/i.exec(error.message) : null;
  return { kind, message, retryAfter: named ? Number(named[1]) : null };
}

/**
 * Number of the current session, incremented at every change of account. Requests compare it, so that a late response
 * never restores an account that the user has left.
 */
let sessionNumber = 0;

/** Call it at the start of every change of account, and again after awaiting the server. */
export const startNewSession = () => {
  sessionNumber += 1;
};

export function watchSession(): () => boolean {
  const watched = sessionNumber;
  return () => watched === sessionNumber;
}
