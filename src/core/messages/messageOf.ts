/** The failure's own message, or `fallback` when it has none. */
export const messageOf = (failure: unknown, fallback: string): string =>
  (failure instanceof Error && failure.message.trim()) || fallback;
