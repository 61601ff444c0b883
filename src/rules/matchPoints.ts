import { getGameDefinition } from './catalogue.ts';
import type { GameResult } from './records/match.ts';

/** Points lost by leaving a running match, unless the game has its own penalty. */
export const defaultLeavePointPenalty = 100;
/** XP lost together with a point penalty above 0. */
export const leavePenaltyXp = 10;

/** Games that award points by place instead of for a win. */
export const placementPointsGames: readonly string[] = ['hot_potato', 'ludo', 'table_arena'];

export function usesPlacementPoints(slug: string): boolean {
  return placementPointsGames.includes(slug);
}

/** In a draw every player is a winner. Who share the first of several places have drawn too; only teams win together. */
export const isShared = (
  slug: string,
  { losers, winners }: Pick<GameResult, 'losers' | 'winners'>,
): boolean => winners.length > 1 && (losers.length === 0 || usesPlacementPoints(slug));

/** Points by place, first place first: they increase from the last place in pairs, and the first place gets double. */
export function placementPointsTable(playerCount: number): number[] {
  const count = Math.max(0, Math.floor(playerCount));
  if (count <= 1) return count === 1 ? [20] : [];
  const points = new Array<number>(count).fill(10);
  let value = 15;
  for (let place = count - 2; place >= 1; place -= 2) {
    points[place] = value;
    if (place > 1) points[place - 1] = value;
    value += 5;
  }
  points[0] = 2 * points[1]!;
  return points;
}

/** Points and XP lost by leaving a running match. */
export function gameLeavePenalty(slug: string): { points: number; xp: number } {
  const game = getGameDefinition(slug);
  const ownPenalty = game?.midMatchLeave === 'continue' ? game.leavePenalty : null;
  const points = Math.round(Math.abs(ownPenalty ?? defaultLeavePointPenalty));
  return { points, xp: points > 0 ? leavePenaltyXp : 0 };
}
