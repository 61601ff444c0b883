import { randomUUID } from 'node:crypto';
import type { UserId } from '#rules/records/ids.ts';
import type { MatchResult } from '../store/games.ts';
import type { Store } from '../store.ts';
import { persianDateInTehran } from './persianDate.ts';

/** As many as a player's profile lists. */
const keptResults = 50;

/** Persian months since year 0. */
export function persianMonth(time: number): number {
  const { month, year } = persianDateInTehran(time);
  return year * 12 + month;
}

/** Oldest first; older results than the listed ones may be missing. */
export const readResults = ({ matchResults }: Store, userId: UserId): MatchResult[] =>
  matchResults.get(userId)?.latest ?? [];

export const isResultListFull = (results: readonly MatchResult[]) => results.length >= keptResults;

/** Stores a player's latest results, and the month's points for the leaderboard. */
export function addResult(store: Store, { userId, ...result }: Omit<MatchResult, 'id'> & { userId: UserId }) {
  const { createdAt, score } = result;
  store.change(() => {
    const latest = [...readResults(store, userId), { id: randomUUID(), ...result }].slice(-keptResults);
    store.matchResults.put({ id: userId, latest });
    const month = persianMonth(Date.parse(createdAt));
    const known = store.monthlyPoints.get(userId);
    if (known && known.month > month) return;
    const points = (known?.month === month ? known.points : 0) + score;
    store.monthlyPoints.put({ id: userId, month, points });
  });
}
