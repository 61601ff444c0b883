import type { PersonRecord } from './account.ts';
import type { UserHandle, UserId } from './ids.ts';
import type { RoomStatus } from './room.ts';

/** A room's member in lists of rooms. */
export interface ListedRoomPlayer {
  userUuid: UserId;
  userId: UserHandle;
  fullName: string | null;
  avatarUrl: string | null;
  isBot: boolean;
}

/** A room in the list for Super VIP players. */
export interface VipRoomItem {
  id: string;
  gameId: string;
  gameName: string;
  status: RoomStatus;
  isLocked: boolean;
  currentPlayerCount: number;
  maxPlayers: number;
  createdAt: string;
  players: ListedRoomPlayer[];
}

export interface AdminRoomRecord {
  id: string;
  name: string;
  status: RoomStatus;
  isLocked: boolean;
  gameName: string;
  currentPlayerCount: number;
  maxPlayers: number;
  createdAt: string;
  players: ListedRoomPlayer[];
}

export interface RoomChatSummary {
  id: string;
  name: string;
  gameName: string;
  status: RoomStatus;
  messageCount: number;
  /** The room was deleted, its chat was kept. */
  roomDeleted: boolean;
  currentPlayerCount: number;
  maxPlayers: number;
  lastMessageAt: string | null;
}

export interface ModeratedRoomMessage {
  id: string;
  userUuid: UserId;
  userId: UserHandle;
  name: string | null;
  avatarUrl: string | null;
  message: string;
  createdAt: string;
}

export interface UserChatPair {
  userA: PersonRecord;
  userB: PersonRecord;
  /** Messages that no administrator has marked as seen. */
  unseenCount: number;
  lastMessage: string | null;
  lastMessageAt: string | null;
}

export interface ModeratedDirectMessage {
  id: string;
  senderId: UserId;
  senderUserId: UserHandle;
  senderName: string | null;
  senderAvatarUrl: string | null;
  message: string;
  createdAt: string;
  adminSeen: boolean;
}

/** One page, messages oldest first. */
export interface ModeratedPage<Message> {
  messages: Message[];
  hasMore: boolean;
}

export interface BulkDeleteResult {
  deletedRoomCount: number;
  deletedMessageCount: number;
}
