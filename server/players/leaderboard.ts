import type { UserId } from '#rules/records/ids.ts';
import type { LeaderboardEntry, Leaderboards } from '#rules/records/progression.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { forEachInSteps } from '../inSteps.ts';
import { friendIdsOf } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import { persianMonth } from './results.ts';

const length = 50;
const searchEveryMs = 5000;

/** Null leaves the player out. */
type Score = (user: Readonly<User>) => number | null;

/** Collects the players with the highest scores; those with equal scores keep their order. */
function createRanking(scoreOf: Score) {
  const best: { user: Readonly<User>; score: number }[] = [];
  return {
    best,
    listIds: () => best.map(({ user }) => user.id),
    add(user: Readonly<User>) {
      const score = scoreOf(user);
      const last = best.length === length ? best.at(-1) : undefined;
      if (score === null || (last && last.score >= score)) return;
      best.splice(best.findLastIndex((held) => held.score >= score) + 1, 0, { user, score });
      best.length = Math.min(best.length, length);
    },
  };
}

function rank(players: Iterable<Readonly<User>>, scoreOf: Score): LeaderboardEntry[] {
  const ranking = createRanking(scoreOf);
  for (const user of players) ranking.add(user);
  return ranking.best.map(({ score, user }) => ({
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
  let latestSearch: { begunAt: number; found: ReturnType<typeof search> } | null = null;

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

  /** Goes through all players, in steps: at once it would hold up the running matches. */
  async function search() {
    const [global, monthly] = [createRanking(experience), createRanking(createMonthlyScore())];
    await forEachInSteps(store.users.all(), (user) => {
      global.add(user);
      monthly.add(user);
    });
    return { global: global.listIds(), monthly: monthly.listIds() };
  }

  return async (me: Readonly<User>): Promise<Leaderboards> => {
    // The clock may have been set back.
    if (!latestSearch || Math.abs(now() - latestSearch.begunAt) >= searchEveryMs) {
      latestSearch = { begunAt: now(), found: search() };
    }
    const { global, monthly } = await latestSearch.found;
    const withMe = (ids: UserId[]) => find(new Set(ids).add(me.id));
    return {
      global: rank(withMe(global), experience),
      monthly: rank(withMe(monthly), createMonthlyScore()),
      friends: rank(withMe(friendIdsOf(store, me.id)), experience),
    };
  };
}
