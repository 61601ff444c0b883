/*
 * Narrows the conversations to those with unseen messages, and gives the filter's default, its
 * active count and a key for each pair.
 */
import type { UserChatPair } from '#rules/records/staffRooms.ts';

export interface UserChatFilter {
  unseenOnly: boolean;
}

export const userChatFiltersKey = 'nuvaro:admin-user-chat-filters';
export const defaultUserChatFilter: UserChatFilter = { unseenOnly: false };

export const countUserChatFilter = ({ unseenOnly }: UserChatFilter) => (unseenOnly ? 1 : 0);

/**
 * The order matters: the same users swapped give another key.
 */
export const userChatPairKey = ({ userA, userB }: UserChatPair) => `${userA.id}:${userB.id}`;

export const filterUserChats = (pairs: readonly UserChatPair[], { unseenOnly }: UserChatFilter) =>
  pairs.filter(({ unseenCount }) => !unseenOnly || unseenCount > 0);
