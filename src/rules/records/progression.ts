import type { UserHandle, UserId } from './ids.ts';
import type { ItemEffect } from './shop.ts';

/** A game in the players' list. */
export interface GameListItem {
  id: string;
  slug: string;
  name: string;
  status: 'active' | 'inactive' | 'coming_soon';
  roomsCount: number;
  minPlayers: number;
  maxPlayers: number;
  /** Needs an active subscription. */
  vip: boolean;
  /** Needs Super VIP access. */
  superVip: boolean;
  /** The player's own points in this game. */
  score: number;
}

export interface LeaderboardEntry {
  userId: UserHandle;
  userUuid: UserId;
  fullName: string | null;
  avatarUrl: string | null;
  totalScore: number;
}

/** Each list is sorted by rank. */
export interface Leaderboards {
  global: LeaderboardEntry[];
  monthly: LeaderboardEntry[];
  friends: LeaderboardEntry[];
}

export interface GameResultRecord {
  id: string;
  gameId: string;
  gameName: string;
  /** Negative when points were lost. */
  score: number;
  outcome: 'won' | 'lost' | 'draw' | 'cancelled';
  createdAt: string;
}

export interface LevelRequirement {
  userLevel: number;
  requiredLevel: number;
  hasEnoughLevel: boolean;
}

export interface CastleRequirements {
  isMaxLevel: boolean;
  nextLevel: number;
  items: (LevelRequirement & { gameId: string; slug: string; gameName: string })[];
  /** Null when the next castle level requires no player level. */
  playerLevel: LevelRequirement | null;
  rewardItems?: ItemEffect[];
}

export interface CastleUpgradeResult {
  success: boolean;
  newLevel: number;
  rewardItems?: ItemEffect[];
}

export interface CollectorStatus {
  gemSecondsLeft: number;
  xpSecondsLeft: number;
  canCollectGem: boolean;
  canCollectXp: boolean;
  gemAmount: number;
  xpAmount: number;
}
