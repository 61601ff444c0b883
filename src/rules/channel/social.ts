import type { UserId } from '../records/ids.ts';
import type { DirectMessage } from '../records/social.ts';

export interface PresenceMessage {
  userId: UserId;
  isOnline: boolean;
  lastSeenAt: string | null;
}

/** A friend has read all messages up to that time. */
export interface MessagesSeenMessage {
  friendId: UserId;
  seenAt: string;
}

/** These three events only say that a list has changed. */
type NoContent = Record<string, never>;

export interface SocialServerMessages {
  'social:presence': PresenceMessage;
  'social:friends-updated': NoContent;
  'social:notifications-updated': NoContent;
  'social:sent-requests-updated': NoContent;
  'direct-chat:new-message': DirectMessage;
  'direct-chat:messages-seen': MessagesSeenMessage;
  'direct-chat:message-updated': DirectMessage;
  'direct-chat:message-deleted': DirectMessage;
  'staff:new-member': { fullName: string };
}
