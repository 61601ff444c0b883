import type { PersonRecord } from './account.ts';
import type { UserHandle, UserId } from './ids.ts';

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
  /** Id of the selected item by slot; null for the game's default look. */
  selections: Record<string, string | null>;
}

export interface SubscriptionStatus {
  active: boolean;
  /** ISO time. */
  expiresAt: string | null;
}

export interface SubscriptionStatusBatch {
  /** By user UUID: whether the subscription is active. */
  statuses: Record<UserId, boolean>;
  /** By user UUID: id of the selected avatar frame. */
  avatarFrameSelections: Record<UserId, string | null>;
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
  /** Product id of the app store; missing for the web gateway. */
  sku?: string;
  /** URL of the web gateway's page; missing for app stores. */
  paymentUrl?: string;
  /** Missing until the order was completed. */
  status?: string;
  message?: string;
}

export interface CompletedOrder extends PaymentOrder {
  /** "paid" or "pending"; any other text means that the payment failed. */
  status: string;
}

export interface StorePurchaseProof {
  orderId: string;
  /** The app store's purchase token. */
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
  /** Sorted by `invites`, ascending. */
  rewards: ReferralReward[];
  inviteCode: string;
  referredBy: { userId: UserHandle } | null;
  canSubmitCode: boolean;
  invitees: Omit<PersonRecord, 'id'>[];
}
