import type { UserId } from '#rules/records/ids.ts';
import type { DirectMessage, RoomChatMessage } from '#rules/records/social.ts';

export interface Friendship {
  /** `pairKey` of both users. */
  id: string;
  userIds: [UserId, UserId];
  createdAt: string;
}

export interface FriendRequest {
  id: string;
  senderId: UserId;
  receiverId: UserId;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  createdAt: string;
  /** Missing in requests that were rejected before this was stored. */
  rejectedAt?: string;
}

type RequestSide = 'sent' | 'received';

/** Index key for the requests on one side of a user that wait, or for the answered ones that he still sees. */
export const requestList = (userId: UserId, side: RequestSide, state: 'waiting' | 'answered') =>
  `${userId}:${side}:${state}`;

/**
 * A withdrawn request is in no list, and one that made a friend not in its sender's: he may ask the same player again. A
 * rejected one stays there, so that he does not learn of it.
 */
export function requestListsOf({ receiverId, senderId, status }: FriendRequest): string[] {
  if (status === 'cancelled') return [];
  const state = status === 'pending' ? 'waiting' : 'answered';
  const received = requestList(receiverId, 'received', state);
  return status === 'accepted' ? [received] : [received, requestList(senderId, 'sent', state)];
}

export interface StoredDirectMessage extends DirectMessage {
  /** An administrator has read the message in the chat moderation. */
  adminSeen?: boolean;
}

/** What lists show of the messages between two users. Exists as long as there are any. */
export interface Thread {
  /** `pairKey` of both users. */
  id: string;
  userIds: [UserId, UserId];
  last: StoredDirectMessage;
  /**
   * Number of messages that each of the two has not seen yet, in the order of `userIds`. With their ids as keys, reading
   * a list of friends would take V8 several times as long.
   */
  unseen: [number, number];
  /** Number of messages that no administrator has read in the chat moderation. */
  unmoderatedCount: number;
  /** Null between players; "welcomed" while there is only the greeting that every new account gets. */
  support: 'welcomed' | 'written' | null;
}

export type StoredRoomMessage = RoomChatMessage;

/** What staff see of a room whose chat outlives it. Written with the room's first message. */
export interface RoomChat {
  /** The room's id. */
  id: string;
  name: string;
  gameId: string;
  maxPlayers: number;
  /** Set once the room is deleted: its messages are in `closedChats` then. */
  closed?: {
    messageCount: number;
    lastMessageAt: string | null;
    /** URLs of the uploads in its messages. */
    files: string[];
  };
}

/** All messages of a deleted room, oldest first. */
export interface ClosedChat {
  /** The room's id. */
  id: string;
  messages: StoredRoomMessage[];
}

export interface Report {
  /** Reporter and reported user, joined by ":". */
  id: string;
  reporterId: UserId;
  reportedId: UserId;
  reason: string;
  createdAt: string;
}

/** Key of two user UUIDs, the same in either order. */
export function pairKey(one: UserId, other: UserId): string {
  return one < other ? `${one}:${other}` : `${other}:${one}`;
}

/** Number of messages that this one of the two users has not seen yet. */
export const unseenBy = ({ unseen, userIds }: Thread, userId: UserId) =>
  unseen[userIds[0] === userId ? 0 : 1];

/** Lists in which staff find a thread. */
export function listsOf({ support, unmoderatedCount }: Thread): ThreadList[] {
  if (support) return [support];
  return unmoderatedCount > 0 ? ['players', 'unmoderated'] : ['players'];
}

export type ThreadList = 'welcomed' | 'written' | 'players' | 'unmoderated';

/** Index key for messages of `authorId` that `readerId` has not seen yet. */
export const unseenKey = (readerId: UserId, authorId: UserId) => `${readerId}:${authorId}`;
