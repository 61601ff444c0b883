/*
 * Keeps the wording of each restriction scope in one place for the dialog and its parts.
 */
import { chatBanMessage, defaultBanReason } from '#rules/sharedRules.ts';

/**
 * `reason` fills the form at first and replaces a missing reason.
 */
export const restrictionTexts = {
  timeout: {
    word: 'تایم‌اوت',
    reason: defaultBanReason,
    effect: 'تا تاریخ و ساعت مشخص‌شده نمی‌تواند وارد اپ شود.',
  },
  'chat-ban': {
    word: 'بن چت',
    reason: chatBanMessage,
    effect: 'تا زمان مشخص‌شده نمی‌تواند در اتاق‌ها پیام بفرستد یا از وویس استفاده کند.',
  },
} as const;

export type RestrictionTexts = (typeof restrictionTexts)[keyof typeof restrictionTexts];
