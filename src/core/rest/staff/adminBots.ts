/*
 * Manages the bots, their shared settings, the bot flow and the AI chat settings, one request per
 * function. Calls for a single bot take its id first and the token last, while the others start
 * with the token.
 */
import type { BotFlow } from '#rules/records/botFlow.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AiChatSettingsPatch } from '#rules/records/staffContent.ts';
import type { BotPatch, BotSettings } from '#rules/records/staffPeople.ts';
import { callApi } from '../client.ts';

export const getAdminBots = (token: string) => callApi('GET', '/admin/bots', { token });

/**
 * Sends no body, so the caller cannot choose anything about the new bot here.
 */
export const postAdminBots = (token: string) => callApi('POST', '/admin/bots', { token });

export const patchAdminBot = (botId: UserId, body: BotPatch, token: string) =>
  callApi('PATCH', '/admin/bots/:botId', { token, params: { botId }, body });

export const deleteAdminBot = (botId: UserId, token: string) =>
  callApi('DELETE', '/admin/bots/:botId', { token, params: { botId } });

export const getAdminBotSettings = (token: string) => callApi('GET', '/admin/bot-settings', { token });

/**
 * The partial type lets a caller send just the settings that it changes.
 */
export const patchAdminBotSettings = (token: string, body: Partial<BotSettings>) =>
  callApi('PATCH', '/admin/bot-settings', { token, body });

export const getAdminBotFlow = (token: string) => callApi('GET', '/admin/bot-flow', { token });

export const getAdminBotFlowGames = (token: string) => callApi('GET', '/admin/bot-flow/games', { token });

/**
 * PUT takes a `BotFlow` that is not partial, in contrast to the patch of the bot settings.
 */
export const putAdminBotFlow = (token: string, body: BotFlow) =>
  callApi('PUT', '/admin/bot-flow', { token, body });

export const getAdminAiSettings = (token: string) => callApi('GET', '/admin/ai-settings', { token });

export const getAdminAiSettingsCredit = (token: string) =>
  callApi('GET', '/admin/ai-settings/credit', { token });

/** Tests the stored settings. */
export const postAdminAiSettingsTest = (token: string) =>
  callApi('POST', '/admin/ai-settings/test', { token, body: {} });

/**
 * Unsaved edits have to be sent with this before `postAdminAiSettingsTest`, whose empty body
 * cannot carry them.
 */
export const patchAdminAiSettings = (token: string, body: AiChatSettingsPatch) =>
  callApi('PATCH', '/admin/ai-settings', { token, body });
