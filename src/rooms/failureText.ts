/*
 * Translates an error's message, or gives the fallback for blank messages and non-Error values.
 */
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';

export function errorMessageOr(error: unknown, fallback: string): string {
  return error instanceof Error && error.message.trim() ? translateServerMessage(error.message) : fallback;
}
