import { freeDailyGameLimitMax } from '#rules/administrativeDefaults.ts';

/** The typed number of games, or null when it is not allowed. */
export function readDailyLimit(text: string): number | null {
  const limit = text.trim() ? Number(text) : Number.NaN;
  return Number.isInteger(limit) && limit >= 0 && limit <= freeDailyGameLimitMax ? limit : null;
}
