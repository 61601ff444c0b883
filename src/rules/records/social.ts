import type { PersonRecord } from './account.ts';
import type { UserHandle, UserId } from './ids.ts';
import type { UserRole } from './user.ts';

export interface DirectMessage {
  id: string;
  senderId: UserId;
  receiverId: UserId;
  /** Plain text or one markup token, optionally after a reply header. */
  message: string;
  isSeen: boolean;
  /** ISO time, unique and ascending within a conversation: sort key and page cursor. */
  createdAt: string;
  /** Name of the staff member who wrote a message of the support account; missing or null otherwise. */
  agentName?: string | null;
}

export interface ChatPartner extends PersonRecord {
  role: UserRole;
  showStaffBadge: boolean;
  isOnline: boolean;
  isInGame: boolean;
  /** ISO time. */
  lastSeenAt: string | null;
}

export interface FriendRecord extends ChatPartner {
  unreadCount: number;
  lastMessage: DirectMessage | null;
  /** ISO time at which the friendship began. */
  createdAt: string;
}

/** One page of a conversation, messages oldest first. */
export interface DirectChatThread {
  friend: ChatPartner;
  messages: DirectMessage[];
  hasMore: boolean;
}

export interface FriendRequestRecord {
  id: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  createdAt: string;
}

export interface SentFriendRequest {
  request: FriendRequestRecord;
  receiver: PersonRecord;
}

export interface NotificationRecord {
  id: string;
  actor: PersonRecord;
  message: string;
  createdAt: string;
  friendRequest: FriendRequestRecord;
}

/** Exactly one of three ways to identify the receiver. */
export type FriendRequestTarget = { receiverId: UserId } | { userId: UserHandle } | { phone: string };

export interface ContactMatch {
  user: PersonRecord;
  /** Index of the phone number in the list that was sent. */
  contactIndex: number;
}

export interface RoomChatMessage {
  id: string;
  roomId: string;
  userUuid: UserId;
  userId: UserHandle;
  name: string;
  message: string;
  createdAt: string;
}

/** A conversation of the support account, as staff see it. */
export interface SupportThread {
  user: PersonRecord & { isOnline: boolean; lastSeenAt: string | null };
  lastMessage: { message: string };
  unreadCount: number;
  hasOnlyWelcomeMessage: boolean;
}
