import type { OtpChallenge } from '#rules/records/account.ts';
import { getServerClockOffset } from '../match/clock.ts';

/** The request for a code that awaits its answer; survives a reload of the tab. */
interface KeptChallenge {
  challenge: OtpChallenge;
  /** On this device's clock, milliseconds since the epoch: after a reload the server's time is not yet known. */
  endsAt: number;
}

const storageKey = 'nuvaro:pending-challenge';
const attemptKey = 'nuvaro:sign-in-attempt';

/**
 * A secret name for the attempt to get a code, under which the server repeats an answer that was lost. It stays the same
 * until one has come, also over a reload.
 */
export function nameAttempt(): string | undefined {
  const name = crypto.randomUUID?.();
  try {
    const kept = sessionStorage.getItem(attemptKey);
    if (kept) return kept;
    if (name) sessionStorage.setItem(attemptKey, name);
  } catch {
    // The next try counts as another attempt, which may have to wait.
  }
  return name;
}

export function keepChallenge(challenge: OtpChallenge) {
  const kept: KeptChallenge = {
    challenge,
    endsAt: Date.parse(challenge.expiresAt) - getServerClockOffset(),
  };
  try {
    sessionStorage.removeItem(attemptKey);
    sessionStorage.setItem(storageKey, JSON.stringify(kept));
  } catch {
    // After a reload a new code must be requested.
  }
}

export function forgetChallenge() {
  try {
    sessionStorage.removeItem(storageKey);
  } catch {
    // Inaccessible storage has none to remove.
  }
}

/** Null without one, or when its code has expired. */
export function readKeptChallenge(): OtpChallenge | null {
  try {
    const kept: KeptChallenge | null = JSON.parse(sessionStorage.getItem(storageKey) ?? 'null');
    if (kept && kept.endsAt > Date.now()) return kept.challenge;
  } catch {
    // An invalid entry is removed like an expired one.
  }
  forgetChallenge();
  return null;
}
