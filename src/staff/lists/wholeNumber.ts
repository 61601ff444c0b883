import { normalizeDigits } from '#ui/fields/typedInput.ts';

/** The whole number from 1 on, typed with any digits; null for anything else. */
export function readWholeNumber(text: string): number | null {
  const digits = normalizeDigits(text).trim();
  const value = /^\d+$/.test(digits) ? Number(digits) : 0;
  return value >= 1 && Number.isSafeInteger(value) ? value : null;
}
