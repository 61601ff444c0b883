/*
 * Gives each bot command its display text; a command left out fails type checking.
 */
import type { BotCommand } from '#rules/records/botFlow.ts';

export const commandLabels: Record<BotCommand, string> = {
  leave: '/leave',
  ready: '/ready',
  start: '/start',
  report: '/report',
  'accept-all-friends': 'قبول همهٔ درخواست‌های دوستی',
  none: '/none',
};
