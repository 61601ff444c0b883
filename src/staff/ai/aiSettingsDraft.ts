/*
 * Turns stored AI chat settings into editable form text and back into a patch that can be saved.
 * Numbers are held as strings while being edited, and readAiSettings trims and converts the whole
 * draft before an ordered rule table judges it. The result is either a patch object or the refusal
 * text of the first broken rule, so callers must tell the two apart by type. Two further
 * comparisons of draft against saved settings say whether the key must be retyped and whether the
 * connection differs from the stored one.
 */
import { parseUrl } from '#core/addresses.ts';
import { maxBotRepliesLimit } from '#rules/administrativeDefaults.ts';
import type { AiChatSettings, AiChatSettingsPatch } from '#rules/records/staffContent.ts';

export type NumberSetting = 'replyDelayMinSeconds' | 'replyDelayMaxSeconds' | 'maxBotRepliesPerRoom';

/** The form's fields as typed. */
export type AiChatSettingsDraft = Pick<
  AiChatSettings,
  'enabled' | 'baseUrl' | 'apiKey' | 'model' | 'systemPrompt'
> &
  Record<NumberSetting, string>;

export const aiSettingsToForm = (settings: AiChatSettings): AiChatSettingsDraft => ({
  enabled: settings.enabled,
  baseUrl: settings.baseUrl,
  apiKey: settings.apiKey,
  model: settings.model,
  systemPrompt: settings.systemPrompt,
  replyDelayMinSeconds: String(settings.replyDelayMinSeconds),
  replyDelayMaxSeconds: String(settings.replyDelayMaxSeconds),
  maxBotRepliesPerRoom: String(settings.maxBotRepliesPerRoom),
});

/**
 * Trailing slashes go after the trim, so a base address ending in "/v1/" compares equal to one
 * ending in "/v1" and a cosmetic edit doesn't count as a new connection.
 */
const bareUrl = (url: string) => url.trim().replace(/\/+$/, '');

/** The stored key belongs to its server: for another one it has to be typed again. */
export const needsNewKey = (draft: AiChatSettingsDraft, saved: AiChatSettings) =>
  saved.apiKey !== '' &&
  draft.apiKey.trim() === saved.apiKey.trim() &&
  parseUrl(draft.baseUrl.trim())?.origin !== parseUrl(saved.baseUrl)?.origin;

/** Only the stored connection can be tested. */
export const isConnectionChanged = (draft: AiChatSettingsDraft, saved: AiChatSettings) =>
  bareUrl(draft.baseUrl) !== bareUrl(saved.baseUrl) ||
  draft.apiKey.trim() !== saved.apiKey.trim() ||
  draft.model.trim() !== saved.model;

/**
 * An address that cannot be parsed yields an empty protocol, which fails the pattern just as a
 * scheme other than http or https does.
 */
const isWebAddress = (text: string) => /^https?:$/.test(parseUrl(text)?.protocol ?? '');
/**
 * Both ends are allowed. NaN, which Number gives for text such as "abc", fails both comparisons
 * and is refused.
 */
const isDelay = (seconds: number) => seconds >= 0 && seconds <= 60;

type Typed = Required<AiChatSettingsPatch>;

/**
 * Order matters, because only the first failing rule is reported. With a minimum of 10 and a
 * maximum of 5, both delays pass their own range check and the later comparison refuses them.
 * Rules also receive the raw draft, because Number('') is 0: without the draft check a blank reply
 * cap would pass as zero.
 */
const rules: [isValid: (settings: Typed, draft: AiChatSettingsDraft) => boolean, refusal: string][] = [
  [({ model }) => model !== '', 'شناسهٔ مدل را وارد کن'],
  [({ baseUrl }) => isWebAddress(baseUrl), 'آدرس پایه (Base URL) معتبر نیست'],
  [({ systemPrompt }) => systemPrompt !== '', 'پرامپت کلی ربات‌ها نمی‌تواند خالی باشد'],
  [({ replyDelayMinSeconds }) => isDelay(replyDelayMinSeconds), 'حداقل تأخیر باید بین 0 تا 60 ثانیه باشد'],
  [({ replyDelayMaxSeconds }) => isDelay(replyDelayMaxSeconds), 'حداکثر تأخیر باید بین 0 تا 60 ثانیه باشد'],
  [
    ({ replyDelayMaxSeconds, replyDelayMinSeconds }) => replyDelayMaxSeconds >= replyDelayMinSeconds,
    'حداکثر تأخیر باید بزرگ‌تر یا مساوی حداقل باشد',
  ],
  [
    ({ maxBotRepliesPerRoom: most }, draft) =>
      draft.maxBotRepliesPerRoom.trim() !== '' &&
      Number.isInteger(most) &&
      most >= 0 &&
      most <= maxBotRepliesLimit,
    'سقف پاسخ ربات باید عدد صحیح نامنفی باشد و از ۲٬۱۴۷٬۴۸۳٬۶۴۷ بیشتر نباشد.',
  ],
];

/**
 * What to save, or what is wrong with the first invalid field. While the stored settings are unknown, an empty key
 * field says nothing about the stored key, so the key is left out.
 */
export function readAiSettings(
  draft: AiChatSettingsDraft,
  isStoredKnown: boolean,
): AiChatSettingsPatch | string {
  const settings: Typed = {
    enabled: draft.enabled,
    baseUrl: draft.baseUrl.trim(),
    apiKey: draft.apiKey.trim(),
    model: draft.model.trim(),
    systemPrompt: draft.systemPrompt.trim(),
    replyDelayMinSeconds: Number(draft.replyDelayMinSeconds),
    replyDelayMaxSeconds: Number(draft.replyDelayMaxSeconds),
    maxBotRepliesPerRoom: Number(draft.maxBotRepliesPerRoom),
  };
  // Finding no failing rule leaves this undefined, and the non-empty texts in the table make a
  // plain truthiness check enough.
  const refusal = rules.find(([isValid]) => !isValid(settings, draft))?.[1];
  if (refusal) return refusal;
  const { apiKey, ...others } = settings;
  // With stored settings known, an empty key is sent as an empty string; otherwise the property is
  // absent from the patch altogether. A typed key is sent in both cases.
  return isStoredKnown || apiKey ? settings : others;
}
