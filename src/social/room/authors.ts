import type { UserId } from '#rules/records/ids.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';

/** Empty for a message without any name. */
export const getAuthorName = ({ name, userId }: RoomChatMessage) => name.trim() || userId;

/** Name above the quoted text in a reply; the quoted message may be older than those loaded. */
export function getReplyAuthorLabel(
  messages: readonly RoomChatMessage[],
  messageId: string,
  currentUserId: UserId,
): string {
  const message = messages.find(({ id }) => id === messageId);
  if (message?.userUuid === currentUserId) return 'شما';
  return (message && getAuthorName(message)) || 'پاسخ';
}
