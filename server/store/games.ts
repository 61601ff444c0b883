import type { UserId } from '#rules/records/ids.ts';
import type { ProductType } from '#rules/records/shop.ts';

/** What staff can change about a game; its rules are in the catalogue. */
export interface Game {
  id: string;
  slug: string;
  name: string;
  status: 'active' | 'inactive' | 'coming_soon';
  vip: boolean;
  superVip: boolean;
}

/** A player's total points in one game. */
export interface GameScore {
  /** User UUID and game id, joined by ":". */
  id: string;
  userId: UserId;
  gameId: string;
  score: number;
}

export interface MatchResult {
  id: string;
  gameId: string;
  /** Negative when more points were lost than won. */
  score: number;
  outcome: 'won' | 'lost' | 'draw' | 'cancelled';
  createdAt: string;
}

/** A player's latest results, oldest first. */
export interface PlayerResults {
  id: UserId;
  latest: MatchResult[];
}

/** A player's points from the matches of the latest month in which he played. */
export interface MonthlyPoints {
  id: UserId;
  /** Persian months since year 0. */
  month: number;
  points: number;
}

/** Requirements and rewards of a castle level. */
export interface CastleUpgrade {
  id: string;
  level: number;
  /** Level needed in each game, by game id. */
  requiredScores: Record<string, number>;
  requiredPlayerLevel: number | null;
  rewardItemIds: string[];
}

/** What staff can change about a cosmetic item; the rest is in the catalogue. */
export interface ShopOffer {
  /** Item id of the catalogue. */
  id: string;
  name: string;
  priceGems: number;
  isActive: boolean;
}

export interface OwnedItem {
  /** User UUID and item id, joined by ":". */
  id: string;
  userId: UserId;
  itemId: string;
  /** The owner has not seen the reveal yet. */
  isEffectPending: boolean;
  createdAt: string;
}

export interface ItemSelection {
  /** User UUID, game slug and slot, joined by ":". */
  id: string;
  userId: UserId;
  gameSlug: string;
  slot: string;
  itemId: string;
}

export interface Order {
  id: string;
  userId: UserId;
  channel: 'web' | 'myket' | 'bazaar';
  productType: ProductType;
  productKey: string;
  amountRials: number;
  status: 'pending' | 'paid' | 'failed' | 'expired';
  /** Result that the web gateway reported; null while the buyer is there. */
  gatewayResult: 'paid' | 'cancelled' | null;
  /** Purchase token of the app store. */
  purchaseToken: string | null;
  createdAt: string;
  updatedAt: string;
  paidAt: string | null;
}

export interface City {
  id: string;
  provinceId: number;
  name: string;
}

export const scoreKey = (userId: UserId, gameId: string) => `${userId}:${gameId}`;
