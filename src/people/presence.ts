import { getServerNow } from '#core/match/clock.ts';
import { supportUserId } from '#runtime/rules/sharedRules.ts';
import { formatNumber } from '#ui/text/format.ts';

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;
const mostDays = 7;

export const isSupportContact = (user: { userId?: string | null } | null | undefined) =>
  user?.userId === supportUserId;

export function formatLastSeen(lastSeenAt: string | null | undefined, isOnline: boolean): string {
  if (isOnline) return 'آنلاین';
  const away = getServerNow() - Date.parse(lastSeenAt ?? '');
  if (Number.isNaN(away)) return 'آفلاین';
  if (away < minuteMs) return 'همین الان';
  if (away < hourMs) return `${formatNumber(Math.floor(away / minuteMs))} دقیقه پیش`;
  if (away < dayMs) return `${formatNumber(Math.floor(away / hourMs))} ساعت پیش`;
  return `${formatNumber(Math.min(Math.floor(away / dayMs), mostDays))} روز پیش`;
}

export const formatPresenceText = (
  lastSeenAt: string | null | undefined,
  isOnline: boolean,
  isInGame = false,
): string => (isOnline && isInGame ? 'درحال بازی کردن...' : formatLastSeen(lastSeenAt, isOnline));

/** Colours for light cards. */
export function presenceDotClass(isOnline: boolean, isInGame: boolean): string {
  if (!isOnline) return 'bg-slate-400';
  return isInGame ? 'bg-amber-400' : 'bg-[#3ec73a]';
}

export function presenceTextClass(isOnline: boolean, isInGame: boolean): string {
  if (!isOnline) return 'text-ink/60';
  return isInGame ? 'text-[#8a4a00]' : 'text-[#1c6b12]';
}
