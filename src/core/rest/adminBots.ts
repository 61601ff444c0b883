/*
 * Wraps the staff endpoints for bots, their shared settings, the bot flow and the AI chat
 * settings. Each function makes one `callApi` request with the staff member's token and returns
 * its promise, so refusals reach the caller as rejections. Nothing is kept here between calls.
 */
import type { BotFlow } from '#runtime/rules/records/botFlow.ts';
import type {
  AiApiTestResult,
  AiChatSettings,
  AiChatSettingsPatch,
  AiCredit,
} from '#runtime/rules/records/staffContent.ts';
import type { BotPatch, BotRecord, BotSettings } from '#runtime/rules/records/staffPeople.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const getAdminBots = (token: string) => callApi<BotRecord[]>('GET', '/admin/bots', { token });

/**
 * Sends no body: the new bot's record comes back in the answer, and `patchAdminBot` changes it
 * from there.
 */
export const postAdminBots = (token: string) => callApi<BotRecord>('POST', '/admin/bots', { token });

export const patchAdminBot = (botId: string, body: BotPatch, token: string) =>
  callApi<BotRecord>('PATCH', apiPath`/admin/bots/${botId}`, { token, body });

/**
 * Id first, token second. Both are strings, so swapping them still compiles.
 */
export const deleteAdminBot = (botId: string, token: string) =>
  callApi<object>('DELETE', apiPath`/admin/bots/${botId}`, { token });

export const getAdminBotSettings = (token: string) =>
  callApi<BotSettings>('GET', '/admin/bot-settings', { token });

/**
 * Takes just the settings to change, while the answer is typed as the full set.
 */
export const patchAdminBotSettings = (token: string, body: Partial<BotSettings>) =>
  callApi<BotSettings>('PATCH', '/admin/bot-settings', { token, body });

export const getAdminBotFlow = (token: string) => callApi<BotFlow>('GET', '/admin/bot-flow', { token });

export const getAdminBotFlowGames = (token: string) =>
  callApi<{ slug: string; name: string }[]>('GET', '/admin/bot-flow/games', { token });

/**
 * Takes a whole `BotFlow`, not a part of one, and its answer isn't typed as the stored flow.
 */
export const putAdminBotFlow = (token: string, body: BotFlow) =>
  callApi<object>('PUT', '/admin/bot-flow', { token, body });

export const getAdminAiSettings = (token: string) =>
  callApi<AiChatSettings>('GET', '/admin/ai-settings', { token });

export const getAdminAiSettingsCredit = (token: string) =>
  callApi<AiCredit>('GET', '/admin/ai-settings/credit', { token });

/** Tests the stored settings. */
export const postAdminAiSettingsTest = (token: string) =>
  callApi<AiApiTestResult>('POST', '/admin/ai-settings/test', { token, body: {} });

export const patchAdminAiSettings = (token: string, body: AiChatSettingsPatch) =>
  callApi<AiChatSettings>('PATCH', '/admin/ai-settings', { token, body });
