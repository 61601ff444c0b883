import type { LeaderboardEntry, Leaderboards } from '#rules/records/progression.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import type { User } from '../store/accounts.ts';
import { persianMonth } from './results.ts';

const length = 50;

/** The best players. Sorting all of them for each request would hold up the running matches. */
function rank(
  players: Iterable<Readonly<User>>,
  scoreOf: (user: Readonly<User>) => number,
): LeaderboardEntry[] {
  const best: { user: Readonly<User>; score: number }[] = [];
  for (const user of players) {
    const score = scoreOf(user);
    const last = best.length === length ? best.at(-1) : undefined;
    if (last && last.score >= score) continue;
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

/** Includes bots, not staff. The monthly list counts points of matches, the others total experience. */
export function readLeaderboards({ now, store }: ServerContext, me: Readonly<User>): Leaderboards {
  const players = [...store.users.all()].filter(({ role }) => !isStaffRole(role));
  const friendIds = new Set(store.friendships.find('user', me.id).flatMap(({ userIds }) => userIds));
  const thisMonth = persianMonth(now());
  const monthlyPoints = ({ id }: Readonly<User>) => {
    const latest = store.monthlyPoints.get(id);
    return latest?.month === thisMonth ? latest.points : 0;
  };
  return {
    global: rank(players, ({ xp }) => xp),
    monthly: rank(
      players.filter((user) => monthlyPoints(user) > 0),
      monthlyPoints,
    ),
    friends: rank(
      players.filter(({ id }) => id === me.id || friendIds.has(id)),
      ({ xp }) => xp,
    ),
  };
}
