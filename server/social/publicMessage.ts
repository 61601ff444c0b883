import type { DirectMessage } from '#rules/records/social.ts';
import type { StoredDirectMessage } from '../store/social.ts';

/** A stored message as its readers may see it: without the marks of the chat moderation. */
export function publicMessage({ adminSeen: _, ...message }: Readonly<StoredDirectMessage>): DirectMessage {
  return message;
}
