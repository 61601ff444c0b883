/**
 * Falsy entries drop out; with none left, undefined makes React omit `class`.
 */
export function joinClasses(...classes: (string | false | null | undefined)[]): string | undefined {
  return classes.filter(Boolean).join(' ') || undefined;
}
