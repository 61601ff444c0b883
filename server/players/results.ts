import { randomUUID } from 'node:crypto';
import type { MatchResult } from '../store/games.ts';
import type { Store } from '../store.ts';
import { persianDateInTehran } from './persianDate.ts';

/** As many as a player's page lists. */
const keptResults = 50;

/** Months since the calendar's beginning. */
export function persianMonth(time: number): number {
  const { month, year } = persianDateInTehran(time);
  return year * 12 + month;
}

/** Keeps a player's latest results, and the points of this month for the list of the best. */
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
