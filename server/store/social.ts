import type { DirectMessage } from '#runtime/rules/records/social.ts';

export interface Friendship {
  /** `pairKey` of both users. */
  id: string;
  userIds: [string, string];
  createdAt: string;
}

export interface FriendRequest {
  id: string;
  senderId: string;
  receiverId: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  createdAt: string;
}

export type StoredDirectMessage = DirectMessage;

export interface Report {
  /** Reporter and reported user, joined by ":". */
  id: string;
  reporterId: string;
  reportedId: string;
  reason: string;
  createdAt: string;
}

/** Key of two user UUIDs, the same in either order. */
export function pairKey(one: string, other: string): string {
  return one < other ? `${one}:${other}` : `${other}:${one}`;
}

/** Index key for messages of `authorId` that `readerId` has not seen yet. */
export const unseenKey = (readerId: string, authorId: string) => `${readerId}:${authorId}`;
