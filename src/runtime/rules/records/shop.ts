import type { PersonRecord } from './account.ts';

export interface ItemEffect {
  id: string;
  name: string;
  gameSlug: string;
  slot: string;
}

export interface ShopItem extends ItemEffect {
  priceGems: number;
  owned: boolean;
}

export interface ItemPurchaseResult {
  newGemCount: number;
  itemId: string;
  name: string;
  gameSlug: string;
  slot: string;
}

export interface ItemInventory {
  items: { id: string; name: string; slot: string; selected: boolean }[];
  /** From slot to the chosen item; null is the game's own look. */
  selections: Record<string, string | null>;
}

export interface SubscriptionStatus {
  active: boolean;
  /** ISO time. */
  expiresAt: string | null;
}

export interface SubscriptionStatusBatch {
  /** From user UUID to whether the subscription runs. */
  statuses: Record<string, boolean>;
  /** From user UUID to the chosen avatar frame. */
  avatarFrameSelections: Record<string, string | null>;
}

export type ProductType = 'gems' | 'subscription';

export interface ProductChoice {
  productType: ProductType;
  /** "gems_" and the amount, or "sub_" and the days. */
  productKey: string;
}

/** A new order. */
export interface PaymentOrder {
  orderId: string;
  /** The store's product id; absent with the web gateway. */
  sku?: string;
  /** The web gateway's page; absent with the app stores. */
  paymentUrl?: string;
  /** Absent until the order was completed. */
  status?: string;
  message?: string;
}

export interface CompletedOrder extends PaymentOrder {
  /** "paid", "pending"; anything else has failed. */
  status: string;
}

export interface StorePurchaseProof {
  orderId: string;
  /** The store's purchase token. */
  tokenId: string;
  purchaseData: string;
  signature: string;
}

export interface ReferralReward {
  invites: number;
  gems: number;
  unlocked: boolean;
  claimed: boolean;
}

export interface ReferralSummary {
  invitedCount: number;
  /** By rising `invites`. */
  rewards: ReferralReward[];
  inviteCode: string;
  referredBy: { userId: string } | null;
  canSubmitCode: boolean;
  invitees: Omit<PersonRecord, 'id'>[];
}
