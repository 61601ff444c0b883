/*
 * Turns a user's online flag and last-seen time into texts, colour classes and a sort order. The
 * long and short formatters share one age calculation based on the server's clock, and both let
 * the online flag win over any time. The short form also returns a unit, which presenceUnitClass
 * maps to a colour. Missing and unreadable times are treated alike: as offline in the texts, and
 * as last among users of the same online state when sorting.
 */
import { getServerNow } from '#core/match/clock.ts';
import type { UserHandle } from '#rules/records/ids.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { formatNumber } from '#ui/text/format.ts';

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;

export const isSupportContact = (user: { userId?: UserHandle | null } | null | undefined) =>
  user?.userId === supportUserId;

export type PresenceUnit = 'online' | 'offline' | 'seconds' | 'minutes' | 'hours' | 'days';

/**
 * The unit travels beside the label so that a colour can be chosen without reading the text.
 */
export interface PresenceShortLabel {
  label: string;
  unit: PresenceUnit;
}

/** Milliseconds since `lastSeenAt`, never negative; null without a valid time. */
function ageOf(lastSeenAt: string | null | undefined): number | null {
  const time = lastSeenAt ? Date.parse(lastSeenAt) : Number.NaN;
  return Number.isNaN(time) ? null : Math.max(0, getServerNow() - time);
}

/**
 * The limits are tested from small to large and values are rounded down: 90 minutes fails the hour
 * test, passes the day test and shows as 1 hour.
 */
export function formatLastSeen(lastSeenAt: string | null | undefined, isOnline: boolean): string {
  if (isOnline) return 'آنلاین';
  const age = ageOf(lastSeenAt);
  if (age === null) return 'آفلاین';
  if (age < minute) return 'همین الان';
  if (age < hour) return `${formatNumber(Math.floor(age / minute))} دقیقه پیش`;
  if (age < day) return `${formatNumber(Math.floor(age / hour))} ساعت پیش`;
  // Days stop at 7, so someone away for 30 days also shows as 7 days.
  return `${formatNumber(Math.min(7, Math.floor(age / day)))} روز پیش`;
}

export function formatPresenceText(
  lastSeenAt: string | null | undefined,
  isOnline: boolean,
  isInGame = false,
): string {
  return isOnline && isInGame ? 'در حال بازی کردن...' : formatLastSeen(lastSeenAt, isOnline);
}

/**
 * Uses the same limits as formatLastSeen, but counts seconds within the first minute and does not
 * cap the days.
 */
export function formatLastSeenShort(
  lastSeenAt: string | null | undefined,
  isOnline: boolean,
): PresenceShortLabel {
  if (isOnline) return { label: 'online', unit: 'online' };
  const age = ageOf(lastSeenAt);
  if (age === null) return { label: 'Offline', unit: 'offline' };
  // An age of 400 ms rounds down to 0 and is raised to 1, so "0 S" does not appear.
  if (age < minute) return { label: `${Math.max(1, Math.floor(age / 1000))} S`, unit: 'seconds' };
  if (age < hour) return { label: `${Math.floor(age / minute)} M`, unit: 'minutes' };
  if (age < day) return { label: `${Math.floor(age / hour)} H`, unit: 'hours' };
  return { label: `${Math.floor(age / day)} D`, unit: 'days' };
}

/** For light cards. */
export function presenceTextClass(isOnline: boolean, isInGame: boolean): string {
  // Being offline is tested first, so a game flag that is still set has no effect.
  if (!isOnline) return 'text-ink/70';
  return isInGame ? 'text-[#8a4a00]' : 'text-[#1c6b12]';
}

export function presenceDotClass(isOnline: boolean, isInGame: boolean): string {
  if (!isOnline) return 'bg-slate-400';
  return isInGame ? 'bg-amber-400' : 'bg-[#3ec73a]';
}

/** Legible on white. */
const unitClasses: Record<PresenceUnit, string> = {
  online: 'text-green-700',
  seconds: 'text-lime-700',
  minutes: 'text-amber-700',
  hours: 'text-orange-700',
  days: 'text-slate-500',
  offline: 'text-slate-500',
};

/**
 * The Record type requires a class for each PresenceUnit, so a new unit does not compile until it
 * has one.
 */
export function presenceUnitClass(unit: PresenceUnit): string {
  return unitClasses[unit];
}

/** Online users first, then by the time last seen; users without one keep their order at the end. */
export function sortByPresence<User extends { isOnline: boolean; lastSeenAt?: string | null }>(
  users: readonly User[],
): User[] {
  // The map creates a new array, so the in-place sort leaves the caller's list alone. Parsing each
  // time here also saves doing it in every comparison. An invalid time gives NaN, which is falsy
  // and becomes minus infinity.
  return users
    .map((user) => ({ user, seenAt: Date.parse(user.lastSeenAt ?? '') || Number.NEGATIVE_INFINITY }))
    .sort((first, second) => {
      if (first.user.isOnline !== second.user.isOnline) return first.user.isOnline ? -1 : 1;
      // Equality is tested first because subtracting two minus infinities gives NaN; 0 keeps such
      // users in their given order.
      return first.seenAt === second.seenAt ? 0 : second.seenAt - first.seenAt;
    })
    .map(({ user }) => user);
}
