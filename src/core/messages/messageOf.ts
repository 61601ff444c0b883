import { translateServerMessage } from './translateServerMessage.ts';

/** The failure's own message in Persian, or `fallback` when it has none. */
export const messageOf = (failure: unknown, fallback: string): string =>
  (failure instanceof Error && translateServerMessage(failure.message)) || fallback;
