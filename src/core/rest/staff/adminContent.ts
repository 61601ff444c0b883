/*
 * Lets staff read and change games, shop items, castle upgrades, the daily game limit and the fake
 * room schedules. The functions are thin: ids fill the path, and changes travel as the body.
 * Records are addressed by their own id, whereas the game limit is a single setting without one.
 */
import type {
  AdminGamePatch,
  AdminShopItemPatch,
  CastleUpgradeBody,
  FakeRoomScheduleBody,
} from '#rules/records/staffContent.ts';
import { callApi } from '../client.ts';

export const getAdminGames = (token: string) => callApi('GET', '/admin/games', { token });

export const patchAdminGame = (token: string, gameId: string, body: AdminGamePatch) =>
  callApi('PATCH', '/admin/games/:gameId', { token, params: { gameId }, body });

export const getAdminGameItems = (token: string) => callApi('GET', '/admin/game-items', { token });

export const patchAdminGameItem = (token: string, itemId: string, body: AdminShopItemPatch) =>
  callApi('PATCH', '/admin/game-items/:itemId', { token, params: { itemId }, body });

export const getAdminCastleUpgrades = (token: string) => callApi('GET', '/admin/castle-upgrades', { token });

/**
 * Creation requires `level` on top of the shared body type. The patch below takes the shared type
 * alone and finds the record by `upgradeId`.
 */
export const postAdminCastleUpgrades = (token: string, body: CastleUpgradeBody & { level: number }) =>
  callApi('POST', '/admin/castle-upgrades', { token, body });

export const patchAdminCastleUpgrade = (token: string, upgradeId: string, body: CastleUpgradeBody) =>
  callApi('PATCH', '/admin/castle-upgrades/:upgradeId', { token, params: { upgradeId }, body });

export const getAdminGameLimits = (token: string) => callApi('GET', '/admin/game-limits', { token });

/**
 * Takes the bare number and wraps it in the field name that the endpoint expects.
 */
export const patchAdminGameLimits = (token: string, freeDailyGameLimit: number) =>
  callApi('PATCH', '/admin/game-limits', { token, body: { freeDailyGameLimit } });

export const getAdminFakeRoomSchedules = (token: string) =>
  callApi('GET', '/admin/fake-room-schedules', { token });

export const getAdminFakeRoomTreasury = (token: string) =>
  callApi('GET', '/admin/fake-room-treasury', { token });

export const postAdminFakeRoomSchedules = (token: string, body: FakeRoomScheduleBody) =>
  callApi('POST', '/admin/fake-room-schedules', { token, body });

/**
 * Uses the same body type as creation, so one form state can serve both calls; only the schedule
 * id in the path tells them apart.
 */
export const patchAdminFakeRoomSchedule = (token: string, scheduleId: string, body: FakeRoomScheduleBody) =>
  callApi('PATCH', '/admin/fake-room-schedules/:scheduleId', { token, params: { scheduleId }, body });

export const deleteAdminFakeRoomSchedule = (token: string, scheduleId: string) =>
  callApi('DELETE', '/admin/fake-room-schedules/:scheduleId', { token, params: { scheduleId } });
