import { normalizeDigits } from '#ui/fields/typedInput.ts';

export const otpLength = 6;

export const normalizeOtpDigits = (text: string) => normalizeDigits(text).replace(/\D/g, '');

/** Seconds until the next attempt, which some responses state only in their text; null without a wait. */
export function parseRetryAfterSeconds(text: string, retryAfter?: number | null): number | null {
  if (retryAfter && retryAfter > 0) return retryAfter;
  const seconds = text.match(/Try again in (\d+)\s*seconds?/i) ?? text.match(/در\s*(\d+)\s*ثانیه/);
  return seconds ? Number(seconds[1]) : null;
}
