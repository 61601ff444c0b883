import type { ProductType } from '#runtime/rules/records/shop.ts';

/** What staff can change about a game; its rules stand in the catalogue. */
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
  userId: string;
  gameId: string;
  score: number;
}

export interface MatchResult {
  id: string;
  userId: string;
  gameId: string;
  /** Points won, or lost when negative. */
  score: number;
  outcome: 'won' | 'lost' | 'draw' | 'cancelled';
  createdAt: string;
}

/** A player's points from the matches of the latest month in which he played. */
export interface MonthlyPoints {
  /** User UUID. */
  id: string;
  /** Persian months since the calendar's beginning. */
  month: number;
  points: number;
}

/** What reaching a castle level takes and gives. */
export interface CastleUpgrade {
  id: string;
  level: number;
  /** From game id to the level needed in that game. */
  requiredScores: Record<string, number>;
  requiredPlayerLevel: number | null;
  rewardItemIds: string[];
}

/** What staff can change about a cosmetic item; the catalogue holds the rest. */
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
  userId: string;
  itemId: string;
  /** Granted, but its owner has not seen the reveal yet. */
  isEffectPending: boolean;
  createdAt: string;
}

export interface ItemSelection {
  /** User UUID, game slug and slot, joined by ":". */
  id: string;
  userId: string;
  gameSlug: string;
  slot: string;
  itemId: string;
}

export interface Order {
  id: string;
  userId: string;
  channel: 'web' | 'myket' | 'bazaar';
  productType: ProductType;
  productKey: string;
  amountRials: number;
  status: 'pending' | 'paid' | 'failed' | 'expired';
  /** What the web gateway reported; null while the buyer is there. */
  gatewayResult: 'paid' | 'cancelled' | null;
  /** The store's purchase token that paid for it. */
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

export const scoreKey = (userId: string, gameId: string) => `${userId}:${gameId}`;
