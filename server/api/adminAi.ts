/*
 * Lets admins see and change the AI settings, read the gateway's credit and try it out. The last
 * two read the stored settings anew for each call, so a changed key counts at once.
 */
import { aiSettingsPatch, changeAiSettings, readAiSettings, showAiSettings } from '../bots/aiSettings.ts';
import { Refusal } from '../refusal.ts';
import type { RouteFamily } from './api.ts';

/** The gateway that writes the bots' chat replies. Its key is only ever answered as a mask. */
export const adminAi: RouteFamily = (api, { outside, store }) => {
  api.admin('GET', '/admin/ai-settings', () => showAiSettings(store));
  api.admin('PATCH', '/admin/ai-settings', ({ body }) => changeAiSettings(store, body(aiSettingsPatch)));

  api.admin('GET', '/admin/ai-settings/credit', async () => {
    const settings = readAiSettings(store);
    // Without a key the gateway is not called at all.
    return settings.apiKey ? outside.ai.readCredit(settings) : { configured: false };
  });
  api.admin('POST', '/admin/ai-settings/test', async () => {
    const settings = readAiSettings(store);
    if (!settings.apiKey) throw new Refusal('کلید API تنظیم نشده است.');
    // A real request with one short message; the text of the reply is dropped.
    const { model, requestId } = await outside.ai.reply(settings, [{ role: 'user', content: 'سلام' }]);
    return { model, requestId };
  });
};
