import type { DirectMessage } from '#rules/records/social.ts';
import type { StoredDirectMessage } from '../store/social.ts';

/** A stored message as its readers may see it: without the marks of the chat moderation. */
export function publicMessage(stored: Readonly<StoredDirectMessage>): Readonly<DirectMessage> {
  // Few messages are marked, and a copy takes long.
  if (stored.adminSeen === undefined) return stored;
  const { adminSeen: _, ...message } = stored;
  return message;
}
