/*
 * Decides what a player sees once a match has finished: a banner after a delay, the game's own
 * ending, or an immediate leave. `planMatchEnd` chooses between them from the finish message and
 * the last stored state, and takes the banner's delay from `getBannerDelay`. The other functions
 * read single facts out of a result or a state, such as the user's outcome or the next round.
 * Nothing is stored here, but a billiards delay depends on the current game time.
 */
import type { ActiveGameRecord } from '#core/match/activeGameStore.ts';
import { getGameNow } from '#core/match/clock.ts';
import { checkmateCinematicMs } from '#features/game/chess/checkmateCinematic.ts';
import type { GameFinishedMessage, GameResult } from '#runtime/rules/records/match.ts';
import { tableArenaShotDurationMs } from '#runtime/rules/table-arena/timing.ts';
import type { TicTacToeState } from '#runtime/rules/tic-tac-toe/ticTacToe.ts';
import { isStateOf } from './gameStates.ts';

/**
 * "finished" is for a user who is in neither list of the result, such as an onlooker.
 */
export type MatchOutcome = 'win' | 'loss' | 'draw' | 'finished';

const bannerGames = ['football', 'chess', 'tic_tac_toe', 'quoridor', 'billiards', 'table_arena'];

/** Games that play an ending of their own and need no banner, in milliseconds. */
const endingMs: Record<string, number> = { hot_potato: 5000, color_floor: 2200, laser_runner: 4000 };

/** How long the boards show their last moment before the banner may cover it. */
const quoridorResultDelayMs = 1050;
const footballGoalBannerDelayMs = 2000;

/**
 * Losers without a winner normally mean that everybody lost. In the two excepted games that also
 * needs a negative score: 0 and 0 gives false, -5 and 0 gives true.
 */
export function isEverybodyLost({ gameSlug, result }: GameFinishedMessage): boolean {
  if (result.winners.length > 0 || result.losers.length === 0) return false;
  const mayEndWithoutWinner = gameSlug === 'color_floor' || gameSlug === 'laser_runner';
  return !mayEndWithoutWinner || Object.values(result.score).some((points) => points < 0);
}

/**
 * The draw is tested first, because its players are all listed as winners. Two winners and no
 * losers is a draw; two winners and two losers is a win for the first two.
 */
export function readOutcome({ winners, losers }: GameResult, userId: string): MatchOutcome {
  if (winners.length > 1 && losers.length === 0) return 'draw';
  if (winners.includes(userId)) return 'win';
  return losers.includes(userId) ? 'loss' : 'finished';
}

function getBannerDelay(result: GameResult, game: ActiveGameRecord | null): number {
  const state = game?.state;
  if (isStateOf(state, 'table_arena')) {
    if (state.status !== 'finished') return 0;
    const isLastShot = state.endedBy === 'last_standing' && state.lastShot;
    // Both parts add up: a last shot of 1500 ms that decides the match winner delays the banner by
    // 2500 ms.
    return (isLastShot ? tableArenaShotDurationMs(state.lastShot) : 0) + (state.matchWinnerUserId ? 1000 : 0);
  }
  // The server dates the next turn to the end of the shot's replay.
  if (isStateOf(state, 'billiards') && state.lastShot && state.turnStartedAt) {
    // If the next turn is dated 3 seconds ahead, the banner waits 3000 ms; a date already past
    // gives 0 instead of a negative delay.
    return Math.max(0, Date.parse(state.turnStartedAt) - getGameNow());
  }
  // The 50 ms let the cinematic finish before the banner covers it.
  if (isStateOf(state, 'chess') && state.endedBy === 'checkmate' && state.lastMove) {
    return checkmateCinematicMs + 50;
  }
  if (isStateOf(state, 'quoridor') && result.winners.length === 1) return quoridorResultDelayMs;
  if (isStateOf(state, 'football') && state.lastShot?.scoredSide) return footballGoalBannerDelayMs;
  return 0;
}

type MatchEndPlan =
  { kind: 'leave' } | { kind: 'ending'; durationMs: number } | { kind: 'banner'; delayMs: number };

/**
 * Not every game's state has `endedBy`, hence the check with `in` before reading it.
 */
export const hasRunOutOfTime = (game: ActiveGameRecord | null): boolean =>
  game !== null && 'endedBy' in game.state && game.state.endedBy === 'time_limit';

/** What a player sees between the end of a match and the lobby. `game` is the finished match, if still held. */
export function planMatchEnd(
  { gameSlug, result }: GameFinishedMessage,
  game: ActiveGameRecord | null,
): MatchEndPlan {
  const isDecided = result.winners.length > 0 || result.losers.length > 0;
  // An arena match can be over with both lists empty, so its state is asked as well.
  const isArenaOver = isStateOf(game?.state, 'table_arena') && game.state.status === 'finished';
  if (bannerGames.includes(gameSlug) && (isDecided || isArenaOver)) {
    return { kind: 'banner', delayMs: getBannerDelay(result, game) };
  }
  // Slugs without an entry give undefined, which means leaving at once. This also applies to a
  // banner game whose result names nobody.
  const durationMs = endingMs[gameSlug];
  return durationMs === undefined ? { kind: 'leave' } : { kind: 'ending', durationMs };
}

/** The round that comes next, while the last one is still on the board. */
export function getRoundOverlay(state: TicTacToeState): { currentRound: number; rounds: number } | null {
  if (!state.roundTransitionAt) return null;
  const next = (state.lastRoundResult?.round ?? state.currentRound) + 1;
  // After round 2 of 3 this gives 3; after round 3 it would give 4 and is capped at 3.
  return { currentRound: Math.min(next, state.rounds), rounds: state.rounds };
}

export function ticTacToeResultLine({ lastRoundResult, players }: TicTacToeState): string | null {
  // There is nothing to tell until a first round has ended.
  if (!lastRoundResult) return null;
  const { isDraw, round, winnerUserId } = lastRoundResult;
  if (isDraw) return `Round ${round} ended in a draw.`;
  const winner = players.find(({ id }) => id === winnerUserId);
  return `${winner?.userId ?? 'A player'} won round ${round}.`;
}
