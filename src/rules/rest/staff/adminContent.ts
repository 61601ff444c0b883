/*
 * Types the staff calls that edit games, shop items, castle upgrades, game limits and fake room
 * schedules, and that read the treasury. Games and items can only be listed and patched here,
 * whereas schedules can also be created and deleted.
 */
import type {
  AdminGamePatch,
  AdminGameRecord,
  AdminShopItem,
  AdminShopItemPatch,
  BotTreasury,
  CastleUpgrade,
  CastleUpgradeBody,
  FakeRoomSchedule,
  FakeRoomScheduleBody,
  GameLimitSettings,
} from '../../records/staffContent.ts';

export interface AdminContentRoutes {
  '/admin/games': { GET: { answer: AdminGameRecord[] } };
  '/admin/games/:gameId': { PATCH: { body: AdminGamePatch; answer: AdminGameRecord } };
  '/admin/game-items': { GET: { answer: AdminShopItem[] } };
  '/admin/game-items/:itemId': { PATCH: { body: AdminShopItemPatch; answer: AdminShopItem } };
  '/admin/castle-upgrades': {
    GET: { answer: CastleUpgrade[] };
    /**
     * The level is added to the body only at creation; the PATCH below takes CastleUpgradeBody
     * without this addition.
     */
    POST: { body: CastleUpgradeBody & { level: number }; answer: CastleUpgrade };
  };
  '/admin/castle-upgrades/:upgradeId': { PATCH: { body: CastleUpgradeBody; answer: CastleUpgrade } };
  '/admin/game-limits': {
    GET: { answer: GameLimitSettings };
    PATCH: { body: GameLimitSettings; answer: GameLimitSettings };
  };
  '/admin/fake-room-schedules': {
    GET: { answer: FakeRoomSchedule[] };
    POST: { body: FakeRoomScheduleBody; answer: FakeRoomSchedule };
  };
  '/admin/fake-room-schedules/:scheduleId': {
    PATCH: { body: FakeRoomScheduleBody; answer: FakeRoomSchedule };
    DELETE: { answer: object };
  };
  '/admin/fake-room-treasury': { GET: { answer: BotTreasury } };
}
