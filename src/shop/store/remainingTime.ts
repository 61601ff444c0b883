/*
 * Turns seconds into a dash, days with hours, or a clock: 3725 becomes 01:02:05.
 */
import { splitDuration } from '../subscription/plans.ts';

export function formatRemainingTime(seconds: number): string {
  // NaN from an unreadable date ends here too.
  if (!Number.isFinite(seconds) || seconds <= 0) return '-';
  const { days, hours, minutes } = splitDuration(seconds);
  if (days > 0) return `${days} روز ${hours} ساعت`;
  return [hours, minutes, Math.floor(seconds) % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
