import type { UserId } from '#rules/records/ids.ts';
import type { LeaderboardEntry, Leaderboards } from '#rules/records/progression.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { friendIdsOf } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import { persianMonth } from './results.ts';

const length = 50;
/** Going through all players for each request would hold up the running matches. */
const searchEveryMs = 5000;

/** Null leaves the player out. */
type Score = (user: Readonly<User>) => number | null;

/** Players with equal scores keep their order. */
function rank(players: Iterable<Readonly<User>>, scoreOf: Score): LeaderboardEntry[] {
  const best: { user: Readonly<User>; score: number }[] = [];
  for (const user of players) {
    const score = scoreOf(user);
    const last = best.length === length ? best.at(-1) : undefined;
    if (score === null || (last && last.score >= score)) continue;
    best.splice(best.findLastIndex((held) => held.score >= score) + 1, 0, { user, score });
    best.length = Math.min(best.length, length);
  }
  return best.map(({ score, user }) => ({
    userId: user.userId,
    userUuid: user.id,
    fullName: user.fullName,
    avatarUrl: user.avatarUrl,
    totalScore: score,
  }));
}

const experience: Score = ({ role, xp }) => (isStaffRole(role) ? null : xp);

/**
 * Returns a function that reads the lists for one player. They include bots, not staff; the monthly list counts points
 * of matches, the others total experience. Who else belongs in a list is some seconds old, all scores are of the moment.
 */
export function createLeaderboards({ now, store }: Pick<ServerContext, 'now' | 'store'>) {
  let best: { foundAt: number; global: UserId[]; monthly: UserId[] } | null = null;

  function* find(ids: Iterable<UserId>) {
    for (const id of ids) {
      const user = store.users.get(id);
      if (user) yield user;
    }
  }

  function createMonthlyScore(): Score {
    const thisMonth = persianMonth(now());
    return ({ id, role }) => {
      const latest = isStaffRole(role) ? undefined : store.monthlyPoints.get(id);
      return latest?.month === thisMonth && latest.points > 0 ? latest.points : null;
    };
  }

  function search(monthlyScore: Score) {
    const time = now();
    // The clock may have been set back.
    if (best && Math.abs(time - best.foundAt) < searchEveryMs) return best;
    const idsOf = (entries: LeaderboardEntry[]) => entries.map(({ userUuid }) => userUuid);
    best = {
      foundAt: time,
      global: idsOf(rank(store.users.all(), experience)),
      monthly: idsOf(rank(find(Array.from(store.monthlyPoints.all(), ({ id }) => id)), monthlyScore)),
    };
    return best;
  }

  return (me: Readonly<User>): Leaderboards => {
    const monthlyScore = createMonthlyScore();
    const { global, monthly } = search(monthlyScore);
    const withMe = (ids: UserId[]) => find(new Set(ids).add(me.id));
    return {
      global: rank(withMe(global), experience),
      monthly: rank(withMe(monthly), monthlyScore),
      friends: rank(withMe(friendIdsOf(store, me.id)), experience),
    };
  };
}
