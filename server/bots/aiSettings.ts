import { z } from 'zod';
import { aiReplyDefaults, maxBotRepliesLimit } from '#rules/administrativeDefaults.ts';
import type { AiChatSettings } from '#rules/records/staffContent.ts';
import { Refusal } from '../refusal.ts';
import type { Store } from '../store.ts';

const bullets = '•'.repeat(8);

/** Shows the end of a key that is long enough to stay secret all the same. */
const maskKey = (key: string) => key && bullets + (key.length >= 16 ? key.slice(-4) : '');

const isMask = (text: string) => text.startsWith(bullets) && text.length <= bullets.length + 4;

const delay = z.number().min(0).max(60);

export const aiSettingsPatch = z
  .object({
    enabled: z.boolean(),
    baseUrl: z
      .string()
      .trim()
      .max(500)
      .refine(
        (text) => URL.canParse(text) && /^https?:$/.test(new URL(text).protocol),
        'آدرس پایه (Base URL) معتبر نیست',
      ),
    apiKey: z
      .string()
      .trim()
      .max(500)
      .refine((text) => isMask(text) || /^[\x21-\x7e]*$/.test(text), 'کلید API را کامل و بدون فاصله وارد کن'),
    model: z.string().trim().min(1, 'شناسهٔ مدل را وارد کن').max(200),
    systemPrompt: z.string().trim().min(1, 'پرامپت کلی ربات‌ها نمی‌تواند خالی باشد').max(20_000),
    replyDelayMinSeconds: delay,
    replyDelayMaxSeconds: delay,
    maxBotRepliesPerRoom: z.int().min(0).max(maxBotRepliesLimit),
  })
  .partial();

const originOf = (url: string) => new URL(url).origin;

/** With the key in the clear: for the gateway only. */
export const readAiSettings = (store: Store): Readonly<AiChatSettings> =>
  store.aiSettings.get('ai') ?? aiReplyDefaults;

/** What staff may see. */
export function showAiSettings(store: Store): AiChatSettings {
  const { id: _, ...settings } = { id: 'ai', ...readAiSettings(store) };
  return { ...settings, apiKey: maskKey(settings.apiKey) };
}

export function changeAiSettings(store: Store, patch: z.infer<typeof aiSettingsPatch>) {
  const stored = readAiSettings(store);
  const { apiKey = maskKey(stored.apiKey), ...fields } = patch;
  const changed = { ...stored, ...fields, apiKey: isMask(apiKey) ? stored.apiKey : apiKey };
  // Else an administrator, who never sees the key, could have it sent to a server of his own.
  if (isMask(apiKey) && stored.apiKey && originOf(changed.baseUrl) !== originOf(stored.baseUrl)) {
    throw new Refusal('برای آدرس تازه، کلید API را دوباره وارد کن');
  }
  if (changed.replyDelayMaxSeconds < changed.replyDelayMinSeconds) {
    throw new Refusal('حداکثر تأخیر باید بزرگ‌تر یا مساوی حداقل باشد');
  }
  store.aiSettings.put({ ...changed, id: 'ai' });
  return showAiSettings(store);
}
