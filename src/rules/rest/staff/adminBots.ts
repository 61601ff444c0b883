/*
 * Types the staff calls for bots, bot settings, the bot flow and the AI chat settings. Creating a
 * bot takes no body in this contract, so its properties are sent through PATCH.
 */
import type { BotFlow } from '../../records/botFlow.ts';
import type {
  AiApiTestResult,
  AiChatSettings,
  AiChatSettingsPatch,
  AiCredit,
} from '../../records/staffContent.ts';
import type { BotPatch, BotRecord, BotSettings } from '../../records/staffPeople.ts';

export interface AdminBotRoutes {
  '/admin/bots': { GET: { answer: BotRecord[] }; POST: { answer: BotRecord } };
  '/admin/bots/:botId': { PATCH: { body: BotPatch; answer: BotRecord }; DELETE: { answer: object } };
  '/admin/bot-settings': {
    GET: { answer: BotSettings };
    /**
     * Partial lets a client send just the changed fields, while the answer is typed as the full
     * settings.
     */
    PATCH: { body: Partial<BotSettings>; answer: BotSettings };
  };
  '/admin/bot-flow': { GET: { answer: BotFlow }; PUT: { body: BotFlow; answer: object } };
  '/admin/bot-flow/games': { GET: { answer: { slug: string; name: string }[] } };
  '/admin/ai-settings': {
    GET: { answer: AiChatSettings };
    PATCH: { body: AiChatSettingsPatch; answer: AiChatSettings };
  };
  '/admin/ai-settings/credit': { GET: { answer: AiCredit } };
  /** Tests the stored settings. */
  '/admin/ai-settings/test': { POST: { answer: AiApiTestResult } };
}
