import type { LeaderboardEntry, Leaderboards } from '#runtime/rules/records/progression.ts';
import { isStaffRole } from '#runtime/rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { areFriends } from '../social/friends.ts';
import type { User } from '../store/accounts.ts';
import { findPersianDay, persianDateInTehran, tehranOffsetMs } from './persianDate.ts';

const length = 50;

function monthStart(now: number): number {
  const { month, year } = persianDateInTehran(now);
  return (findPersianDay({ year, month, day: 1 }) ?? now) - tehranOffsetMs;
}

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

/** Bots take part, staff don't. This month's list counts the points of matches, the others all experience. */
export function readLeaderboards(context: ServerContext, me: Readonly<User>): Leaderboards {
  const { now, store } = context;
  const players = [...store.users.all()].filter(({ role }) => !isStaffRole(role));
  const since = new Date(monthStart(now())).toISOString();
  const monthly = new Map<string, number>();
  for (const { createdAt, score, userId } of store.matchResults.all()) {
    if (createdAt >= since) monthly.set(userId, (monthly.get(userId) ?? 0) + score);
  }
  return {
    global: rank(players, ({ xp }) => xp),
    monthly: rank(
      players.filter(({ id }) => (monthly.get(id) ?? 0) > 0),
      ({ id }) => monthly.get(id) ?? 0,
    ),
    friends: rank(
      players.filter(({ id }) => id === me.id || areFriends(context, me.id, id)),
      ({ xp }) => xp,
    ),
  };
}
