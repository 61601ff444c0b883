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

/** The same text for both orders of two user UUIDs. */
export function pairKey(one: string, other: string): string {
  return one < other ? `${one}:${other}` : `${other}:${one}`;
}

/** Finds what one person has not seen yet of another's messages. */
export const unseenKey = (readerId: string, authorId: string) => `${readerId}:${authorId}`;
