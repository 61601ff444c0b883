import type { AppSource, PersonRecord } from './account.ts';
import type { UserHandle, UserId } from './ids.ts';
import type { BotDifficulty } from './user.ts';

export interface AdminUserRecord extends PersonRecord {
  phone: string | null;
  role: 'admin' | 'observer' | 'normal';
  superVip: boolean;
  /** Bots do not join this player's rooms. */
  botBanned: boolean;
  showStaffBadge: boolean;
  xp: number;
  gem: number;
  castleLevel: number;
  xpMinerLevel: number;
  gemMinerLevel: number;
  isOnline: boolean;
  lastSeenAt: string | null;
  lastLoginAt: string | null;
  createdAt: string;
  /** Persian calendar; separated by "-" in responses for staff. */
  birthDateShamsi: string | null;
  gender: 'male' | 'female' | null;
  province: string | null;
  city: string | null;
  bio: string | null;
  lastLoginAppVersion: string | null;
  lastLoginAppSource: AppSource | null;
}

/** Missing fields are not changed; null clears a field. */
export interface AdminUserPatch {
  fullName?: string | null;
  phone?: string | null;
  birthDateShamsi?: string | null;
  gender?: 'male' | 'female' | null;
  province?: string | null;
  city?: string | null;
  bio?: string | null;
  avatarUrl?: string | null;
  role?: 'observer' | 'normal';
  xp?: number;
  gem?: number;
  castleLevel?: number;
  xpMinerLevel?: number;
  gemMinerLevel?: number;
  showStaffBadge?: boolean;
}

export interface AdminSubscriptionStatus {
  active: boolean;
  remainingSeconds: number;
  expiresAt: string | null;
}

export interface AdminUserItem {
  id: string;
  name: string;
  gameSlug: string;
  selected: boolean;
}

export interface AdminUserFriends {
  friends: PersonRecord[];
  /** Pending requests. */
  outgoingRequests: { request: { id: string }; receiver: PersonRecord }[];
}

export type RestrictionScope = 'timeout' | 'chat-ban';

/** Both scopes use the same field names. */
export interface RestrictionStatus {
  active: boolean;
  timeoutUntil: string | null;
  timeoutReason: string | null;
}

/** Persian date and time in Tehran, as typed. */
export interface RestrictionRequest {
  /** "1406/03/01" */
  untilDate: string;
  /** "06:31" */
  untilTime: string;
  reason?: string;
}

export interface PresenceInterval {
  startedAt: string;
  /** Null while the user is still connected. */
  endedAt: string | null;
  /** The connection continued after midnight, where this interval ends. */
  endsAtMidnight: boolean;
}

export interface PresenceDayPage {
  intervals: PresenceInterval[];
  /** Cursor of the next, older page. */
  nextBefore: string | null;
}

export interface PresencePeaksReport {
  /** Newest first. */
  days: {
    /** "YYYY-MM-DD" in Tehran. */
    day: string;
    /** Maximum number by hour, 0 to 23; null without a record. */
    hourlyPeaks: (number | null)[];
  }[];
  measuredAt: string;
}

export interface ReportRecord {
  id: string;
  /** UUID of the reported user. */
  reportedId: UserId;
  reportedUserId: UserHandle;
  reportedUserName: string | null;
  reportedAvatarUrl: string | null;
  reportedTimeoutUntil?: string | null;
  reporterUserId: UserHandle;
  reporterName: string | null;
  reporterAvatarUrl: string | null;
  reason: string | null;
  createdAt: string;
}

export interface PurchaseRecord {
  id: string;
  status: 'paid' | 'pending' | 'failed' | 'expired';
  userName: string | null;
  userHandle: UserHandle;
  avatarUrl: string | null;
  description: string;
  amountRials: number;
  paidAt: string | null;
  updatedAt: string;
}

export interface BotRecord extends PersonRecord {
  gender: 'male' | 'female' | null;
  age: number | null;
  bio: string | null;
  province: string | null;
  city: string | null;
  birthDateShamsi: string | null;
  xp: number;
  /** Factor on the points that the bot wins; null means 1. */
  botScoreMultiplier: number | null;
  botDifficulty: BotDifficulty;
  botRealName: string | null;
  castleLevel: number;
  xpMinerLevel: number;
  gemMinerLevel: number;
  superVip: boolean;
  /** Name of the game in whose room the bot sits; null while it is free. */
  roomGameName: string | null;
  roomStatus: 'waiting' | 'in_game' | 'finished' | null;
  pendingReceivedFriendRequestCount?: number;
  sentFriendRequestCount?: number;
  createdAt: string;
}

export interface BotPatch {
  fullName?: string | null;
  birthDateShamsi?: string | null;
  gender?: 'male' | 'female' | null;
  province?: string | null;
  city?: string | null;
  bio?: string | null;
  avatarUrl?: string | null;
  botDifficulty?: BotDifficulty;
  botScoreMultiplier?: number;
  botRealName?: string | null;
  castleLevel?: number;
  xp?: number;
  xpMinerLevel?: number;
  gemMinerLevel?: number;
}

export interface BotSettings {
  autoJoinEnabled: boolean;
  /** How long a room waits before a bot joins it. */
  joinAfterEmptySeconds: number;
  postGameStayMinSeconds: number;
  postGameStayMaxSeconds: number;
  fakeRoomWinXp: number;
  fakeRoomLossXp: number;
}
