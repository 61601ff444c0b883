/** The typed whole number from 1 on; null for anything else. */
export function readWholeNumber(text: string): number | null {
  const value = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isSafeInteger(value) && value >= 1 ? value : null;
}
