/*
 * Turns the message about a finished match into decisions: whether everybody lost, what the user's
 * outcome is, and whether to leave at once, wait for the board's own ending or show a banner. The
 * functions only read their arguments and the game's definition; timers and navigation are left to
 * the caller.
 */
import type { ActiveGameRecord } from '#core/match/activeGameStore.ts';
import { findGame } from '#features/game/games.ts';
import { isShared } from '#rules/matchPoints.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameFinishedMessage } from '#rules/records/match.ts';
import { hasPlayersArray } from '../playersArray.ts';

export type MatchOutcome = 'win' | 'loss' | 'draw' | 'finished';

export function isEverybodyLost({ gameSlug, result }: GameFinishedMessage): boolean {
  if (result.winners.length > 0 || result.losers.length === 0) return false;
  // Where a game may end without a winner, scores of 0 and 0 are no common loss, but 0 and -5 are.
  return !findGame(gameSlug)?.mayEndWithoutWinner || Object.values(result.score).some((points) => points < 0);
}

export function readOutcome({ gameSlug, result }: GameFinishedMessage, userId: UserId): MatchOutcome {
  const { losers, winners } = result;
  // Winners are checked first, so a shared win reads as a draw.
  if (winners.includes(userId)) return isShared(gameSlug, result) ? 'draw' : 'win';
  return losers.includes(userId) ? 'loss' : 'finished';
}

type MatchEndPlan =
  { kind: 'leave' } | { kind: 'ending'; durationMs: number } | { kind: 'banner'; delayMs: number };

export const hasRunOutOfTime = (game: ActiveGameRecord | null): boolean =>
  game !== null && 'endedBy' in game.state && game.state.endedBy === 'time_limit';

/** Plans the result banner and its timing after a match. Without a `game` there is no board to show them over. */
export function planMatchEnd(
  { gameSlug, result }: GameFinishedMessage,
  game: ActiveGameRecord | null,
): MatchEndPlan {
  const ending = findGame(gameSlug)?.ending ?? { kind: 'none' };
  if (!game || ending.kind === 'none') return { kind: 'leave' };
  if (ending.kind === 'own') {
    // After a cancellation there is no last state that the board could show.
    const isShown = game.state.status === 'finished';
    return isShown ? { kind: 'ending', durationMs: ending.durationMs } : { kind: 'leave' };
  }
  const state = game.state.game === gameSlug && hasPlayersArray(game.state) ? game.state : null;
  const isDecided = result.winners.length > 0 || result.losers.length > 0;
  // Without winners or losers, a banner needs a state that the game itself calls over.
  if (!isDecided && !(state && ending.isOver?.(state))) return { kind: 'leave' };
  // No state or no delay of the game's own means 0, so the banner comes at once.
  return { kind: 'banner', delayMs: (state && ending.delayMs?.(state, result)) ?? 0 };
}
