/*
 * Wraps the staff endpoints for games, shop items, castle upgrades, the daily game limit and the
 * schedules of fake rooms. Reads and writes are separate single requests through `callApi`; the
 * functions share no state, so a caller that holds a list has to update it from the record that a
 * write answers.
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
  GameLimits,
} from '#runtime/rules/records/staffContent.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const getAdminGames = (token: string) => callApi<AdminGameRecord[]>('GET', '/admin/games', { token });

/**
 * The token comes before the id here, the reverse of `patchAdminBot`; both are strings, so the
 * compiler doesn't notice a swap.
 */
export const patchAdminGame = (token: string, gameId: string, body: AdminGamePatch) =>
  callApi<AdminGameRecord>('PATCH', apiPath`/admin/games/${gameId}`, { token, body });

export const getAdminGameItems = (token: string) =>
  callApi<AdminShopItem[]>('GET', '/admin/game-items', { token });

export const patchAdminGameItem = (token: string, itemId: string, body: AdminShopItemPatch) =>
  callApi<AdminShopItem>('PATCH', apiPath`/admin/game-items/${itemId}`, { token, body });

export const getAdminCastleUpgrades = (token: string) =>
  callApi<CastleUpgrade[]>('GET', '/admin/castle-upgrades', { token });

/**
 * The body must name a `level` here, a demand that `patchAdminCastleUpgrade` doesn't add: there
 * the upgrade is found by its id.
 */
export const postAdminCastleUpgrades = (token: string, body: CastleUpgradeBody & { level: number }) =>
  callApi<CastleUpgrade>('POST', '/admin/castle-upgrades', { token, body });

export const patchAdminCastleUpgrade = (token: string, upgradeId: string, body: CastleUpgradeBody) =>
  callApi<CastleUpgrade>('PATCH', apiPath`/admin/castle-upgrades/${upgradeId}`, { token, body });

export const getAdminGameLimits = (token: string) =>
  callApi<GameLimits>('GET', '/admin/game-limits', { token });

/**
 * Takes the bare number and wraps it: 10 is sent as `{ freeDailyGameLimit: 10 }`.
 */
export const patchAdminGameLimits = (token: string, freeDailyGameLimit: number) =>
  callApi<GameLimits>('PATCH', '/admin/game-limits', { token, body: { freeDailyGameLimit } });

export const getAdminFakeRoomSchedules = (token: string) =>
  callApi<FakeRoomSchedule[]>('GET', '/admin/fake-room-schedules', { token });

export const getAdminFakeRoomTreasury = (token: string) =>
  callApi<BotTreasury>('GET', '/admin/fake-room-treasury', { token });

export const postAdminFakeRoomSchedules = (token: string, body: FakeRoomScheduleBody) =>
  callApi<FakeRoomSchedule>('POST', '/admin/fake-room-schedules', { token, body });

/**
 * Uses the same body type as creating a schedule, so whatever that type requires has to be sent
 * again with a change.
 */
export const patchAdminFakeRoomSchedule = (token: string, scheduleId: string, body: FakeRoomScheduleBody) =>
  callApi<FakeRoomSchedule>('PATCH', apiPath`/admin/fake-room-schedules/${scheduleId}`, { token, body });

export const deleteAdminFakeRoomSchedule = (token: string, scheduleId: string) =>
  callApi<object>('DELETE', apiPath`/admin/fake-room-schedules/${scheduleId}`, { token });
