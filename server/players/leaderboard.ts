import type { LeaderboardEntry, Leaderboards } from '#runtime/rules/records/progression.ts';
import { isStaffRole } from '#runtime/rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { areFriends } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import { persianMonth } from './results.ts';

const length = 50;

function rank(players: Readonly<User>[], scoreOf: (user: Readonly<User>) => number): LeaderboardEntry[] {
  const entries = players.map((user) => ({
    userId: user.userId,
    userUuid: user.id,
    fullName: user.fullName,
    avatarUrl: user.avatarUrl,
    totalScore: scoreOf(user),
  }));
  return entries.sort((a, b) => b.totalScore - a.totalScore).slice(0, length);
}

/** Includes bots, not staff. The monthly list counts points of matches, the others total experience. */
export function readLeaderboards(context: ServerContext, me: Readonly<User>): Leaderboards {
  const { now, store } = context;
  const players = [...store.users.all()].filter(({ role }) => !isStaffRole(role));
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
      players.filter(({ id }) => id === me.id || areFriends(context, me.id, id)),
      ({ xp }) => xp,
    ),
  };
}
