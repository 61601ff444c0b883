import type { UserId } from '#rules/records/ids.ts';
import { tehranOffsetMs } from '../players/persianDate.ts';
import { Refusal } from '../refusal.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import type { Match, MatchPlayer } from '../store/rooms.ts';
import type { Store } from '../store.ts';

const dayMs = 86_400_000;

const startDay = ({ startedAt }: Readonly<Match>) => Math.floor((startedAt + tehranOffsetMs) / dayMs);

/** As of the match's start. */
const hasLimit = ({ hasActiveSubscription, isBot }: MatchPlayer) => !isBot && !hasActiveSubscription;

/** Counts the match for every player with a daily limit, or throws when one of them has reached it. */
export function countStart(store: Store, match: Readonly<Match>, ownerId: UserId) {
  const { freeDailyGameLimit: limit } = readPlaySettings(store);
  const day = startDay(match);
  const counts = match.players.filter(hasLimit).map((player) => {
    const starts = store.dailyStarts.get(player.userUuid);
    return { player, count: starts?.day === day ? starts.count : 0 };
  });
  const spent = counts.find(({ count }) => count >= limit)?.player;
  if (spent) {
    const own = { userId: spent.userUuid, message: `به سقف ${limit} بازی روزانه رسیده‌اید.` };
    const named = `بازیکن «${spent.fullName || spent.userId}» به سقف ${limit} بازی روزانه رسیده.`;
    throw new Refusal(spent.userUuid === ownerId ? own.message : named, 409, {
      code: 'DAILY_GAME_LIMIT',
      own,
    });
  }
  for (const { count, player } of counts) {
    store.dailyStarts.put({ id: player.userUuid, day, count: count + 1 });
  }
}

/** These players of the match have its start back, if they still have the same day. */
export function giveBackStart(store: Store, match: Readonly<Match>, players: readonly MatchPlayer[]) {
  for (const { userUuid } of players.filter(hasLimit)) {
    const starts = store.dailyStarts.get(userUuid);
    if (starts?.day === startDay(match)) store.dailyStarts.put({ ...starts, count: starts.count - 1 });
  }
}
