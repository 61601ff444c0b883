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

/** Older results than the listed ones may be missing. */
export const isResultListFull = ({ matchResults }: Store, userId: UserId) =>
  matchResults.find('user', userId).length >= keptResults;

/** Stores a player's latest results, and the month's points for the leaderboard. */
export function addResult(store: Store, result: Omit<MatchResult, 'id'>) {
  const { createdAt, score, userId } = result;
  store.change(() => {
    store.matchResults.put({ id: randomUUID(), ...result });
    for (const { id } of store.matchResults.find('user', userId).slice(0, -keptResults)) {
      store.matchResults.delete(id);
    }
    const month = persianMonth(Date.parse(createdAt));
    const known = store.monthlyPoints.get(userId);
    if (known && known.month > month) return;
    const points = (known?.month === month ? known.points : 0) + score;
    store.monthlyPoints.put({ id: userId, month, points });
  });
}
