export interface AdminGameRecord {
  id: string;
  slug: string;
  name: string;
  status: 'active' | 'inactive' | 'coming_soon';
  vip: boolean;
  superVip: boolean;
  minPlayers: number;
  maxPlayers: number;
}

export type AdminGamePatch = Partial<Pick<AdminGameRecord, 'name' | 'status' | 'vip' | 'superVip'>>;

export interface AdminShopItem {
  id: string;
  name: string;
  priceGems: number;
  /** Sold in the shop; owners can still use an inactive item. */
  isActive: boolean;
  gameSlug: string;
  slot: string;
  assetKey: string;
}

export type AdminShopItemPatch = Pick<AdminShopItem, 'name' | 'priceGems' | 'isActive'>;

/** Requirements and rewards of a castle level. */
export interface CastleUpgrade {
  id: string;
  level: number;
  requiredPlayerLevel: number | null;
  gameRequirements: { gameId: string; gameName: string; requiredLevel: number }[];
  rewardItems?: Pick<AdminShopItem, 'id' | 'name' | 'gameSlug' | 'slot' | 'assetKey'>[];
}

export interface CastleUpgradeBody {
  /** Required level by game id. */
  requiredScores: Record<string, number>;
  requiredPlayerLevel: number | null;
  rewardItemIds: string[];
}

export interface GameLimitSettings {
  freeDailyGameLimit: number;
}

/** Times in Tehran, "HH:MM"; equal times mean the whole day. */
export interface FakeRoomScheduleBody {
  gameId: string;
  startTime: string;
  endTime: string;
  maxRooms: number;
  roomLifetimeMinutes: number;
  enabled: boolean;
}

export interface FakeRoomSchedule extends FakeRoomScheduleBody {
  id: string;
  gameName: string;
}

export interface BotTreasury {
  totalBots: number;
  busyBots: number;
}

export interface AiChatSettings {
  enabled: boolean;
  baseUrl: string;
  /** Masked by the server; sending the masked text back keeps the stored key. */
  apiKey: string;
  model: string;
  systemPrompt: string;
  replyDelayMinSeconds: number;
  replyDelayMaxSeconds: number;
  maxBotRepliesPerRoom: number;
  idleProactiveSeconds: number;
}

export type AiChatSettingsPatch = Partial<Omit<AiChatSettings, 'idleProactiveSeconds'>>;

export interface AiCredit {
  /** The server has a key; without one the other fields are missing. */
  configured: boolean;
  remainingTomans?: number;
  remainingUsd?: number;
  exchangeRate?: number;
  accountTier?: string;
  limitTomans?: number;
}

export interface AiApiTestResult {
  model: string;
  requestId?: string;
}
