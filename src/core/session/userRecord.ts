/*
 * Fills the gaps in a user record from the server and derives from such a record whether the
 * account is under a temporary ban right now. The two functions don't call each other, and neither
 * changes the record it gets. Both take the present from getServerNow, so they share one notion of
 * time.
 */
import type { UserRecord } from '#rules/records/user.ts';
import { defaultBanReason, formatBanNotice } from '#rules/sharedRules.ts';
import { getServerNow } from '../match/clock.ts';

/** A temporary ban of the account. */
export interface TimeoutBlock {
  message: string;
  /** ISO time. */
  timeoutUntil: string;
  timeoutReason: string;
}

/** Fills missing fields: the server may be older or newer than this client. */
export function normalizeUser(record: UserRecord): UserRecord {
  // Taken once, so that two missing collection times get the same instant. Such a record counts as
  // collected just now.
  const now = new Date(getServerNow()).toISOString();
  // The spread comes first so that the defaults below can replace its gaps. Only null and
  // undefined are replaced: a missing castleLevel becomes 1, but 0 stays 0.
  return {
    ...record,
    gem: record.gem ?? 0,
    xp: record.xp ?? 0,
    fullName: record.fullName ?? null,
    age: record.age ?? null,
    province: record.province ?? null,
    city: record.city ?? null,
    gender: record.gender ?? null,
    bio: record.bio ?? null,
    castleLevel: record.castleLevel ?? 1,
    xpMinerLevel: record.xpMinerLevel ?? 0,
    gemMinerLevel: record.gemMinerLevel ?? 0,
    lastGemCollectionAt: record.lastGemCollectionAt ?? now,
    lastXpCollectionAt: record.lastXpCollectionAt ?? now,
    lastChangelogVersion: record.lastChangelogVersion ?? null,
    hasCompletedAppTutorial: record.hasCompletedAppTutorial ?? true,
    superVip: record.superVip ?? false,
    showStaffBadge: record.showStaffBadge ?? true,
    botDifficulty: record.botDifficulty ?? null,
    botExcludedGames: Array.isArray(record.botExcludedGames) ? record.botExcludedGames : [],
    chatBanUntil: record.chatBanUntil ?? null,
    timeoutUntil: record.timeoutUntil ?? null,
    timeoutReason: record.timeoutReason ?? null,
  };
}

/**
 * The answer holds only for the moment of the call; null means that no ban is running.
 */
export function computeTimeoutBlock(user: UserRecord | null): TimeoutBlock | null {
  const timeoutUntil = user?.timeoutUntil;
  // The negated comparison also turns away a date that doesn't parse, since NaN > now is false. A
  // ban that ends exactly now is over.
  if (!timeoutUntil || !(Date.parse(timeoutUntil) > getServerNow())) return null;
  // Uses || because a reason of mere spaces trims to an empty string, which ?? would keep.
  const timeoutReason = user.timeoutReason?.trim() || defaultBanReason;
  return { message: formatBanNotice(timeoutReason, timeoutUntil), timeoutUntil, timeoutReason };
}
