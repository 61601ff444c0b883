import { getGameDefinition } from '#rules/catalogue.ts';
import { gameLeavePenalty, isShared, placementPointsTable, usesPlacementPoints } from '#rules/matchPoints.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import type { MatchEnding } from '../games/module.ts';
import { hasSubscription } from '../players/account.ts';
import type { MatchResult } from '../store/games.ts';
import type { Match } from '../store/rooms.ts';

export interface Reward {
  userId: UserId;
  points: number;
  xp: number;
  outcome: MatchResult['outcome'];
  /** The points were doubled by a subscription. */
  isDoubled: boolean;
}

/** A draw has no winner, though the ending names all who share the first place. */
const hasWon = (slug: string, ending: MatchEnding, userId: UserId) =>
  ending.losers.length > 0 && ending.winners.includes(userId) && !isShared(slug, ending);

/** `isAbsent`: the player left while he was still in play. */
function basePoints(slug: string, ending: MatchEnding, userId: UserId, isAbsent: boolean): number {
  if (isAbsent) return 0;
  const { losers, winners } = ending;
  if (usesPlacementPoints(slug)) {
    const places = [...winners, ...losers];
    // Who shares the first place gets what the last of them would.
    const place = winners.includes(userId) ? winners.length - 1 : places.indexOf(userId);
    return placementPointsTable(places.length)[place] ?? 0;
  }
  const { base_points = 0, final_win_multiplier = 1 } = getGameDefinition(slug)?.pointRules ?? {};
  return hasWon(slug, ending, userId) ? Math.round(base_points * final_win_multiplier) : base_points;
}

/** A bot or his team may have won without an absent player; that is not his victory. */
function outcomeOf(
  slug: string,
  ending: MatchEnding,
  userId: UserId,
  isAbsent: boolean,
): MatchResult['outcome'] {
  if (isAbsent) return usesPlacementPoints(slug) ? 'lost' : 'cancelled';
  if (ending.losers.includes(userId)) return 'lost';
  return hasWon(slug, ending, userId) ? 'won' : 'draw';
}

/** Points and experience that every player wins or loses. Tools have no results. */
export function calculateRewards(
  { now, store }: ServerContext,
  match: Readonly<Match>,
  ending: MatchEnding | null,
): Reward[] {
  const definition = getGameDefinition(match.slug);
  if (definition?.type !== 'game') return [];
  const isForfeit = definition.midMatchLeave === 'finish_match';
  return match.players.map(({ hasLeft, userUuid: userId, wasOut = false }) => {
    if (hasLeft && isForfeit) {
      const { points, xp } = gameLeavePenalty(match.slug);
      return { userId, points: -points, xp: -xp, outcome: 'cancelled', isDoubled: false };
    }
    if (!ending) return { userId, points: 0, xp: 0, outcome: 'cancelled', isDoubled: false };
    const isAbsent = hasLeft && !wasOut;
    const user = store.users.get(userId);
    // A player alone in a match could collect points without playing.
    const isAlone = match.players.length === 1;
    const own = isAlone ? 0 : basePoints(match.slug, ending, userId, isAbsent);
    const base = own * (user?.bot?.scoreMultiplier ?? 1);
    const isDoubled = base > 0 && user !== undefined && hasSubscription(user, now());
    const points = Math.round(isDoubled ? base * 2 : base);
    return {
      userId,
      points,
      xp: points,
      outcome: outcomeOf(match.slug, ending, userId, isAbsent),
      isDoubled,
    };
  });
}
