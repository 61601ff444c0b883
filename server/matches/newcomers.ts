import { botAutoJoinMidPoints } from '#rules/administrativeDefaults.ts';
import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { isResultListFull, readResults } from '../players/results.ts';
import { type MatchResult, scoreKey } from '../store/games.ts';
import type { Match, MatchPlayer } from '../store/rooms.ts';

/** With fewer matches of a game a player is still a beginner. */
const beginnerMatches = 5;

const pointsOf = ({ store }: ServerContext, userId: UserId, gameId: string) =>
  store.gameScores.get(scoreKey(userId, gameId))?.score ?? 0;

/** How many of these matches were of this game, and not cancelled before their end. */
const countPlayed = (results: readonly MatchResult[], gameId: string) =>
  results.filter((result) => result.gameId === gameId && (result.outcome !== 'cancelled' || result.score < 0))
    .length;

/** Only the latest results are kept, so an old player may be known by his points alone. */
const hasPlayed = (context: ServerContext, userId: UserId, gameId: string) =>
  pointsOf(context, userId, gameId) > 0 || countPlayed(readResults(context.store, userId), gameId) > 0;

/** Whether a person has played this game so seldom that bots go easy on him. */
export function isBeginner(context: ServerContext, userId: UserId, gameId: string): boolean {
  const results = readResults(context.store, userId);
  return (
    countPlayed(results, gameId) < beginnerMatches &&
    (pointsOf(context, userId, gameId) < botAutoJoinMidPoints || !isResultListFull(results))
  );
}

/**
 * True for a person who has never played this game to the end, if its tutorial opens by itself. A match that was
 * cancelled may have ended before he had read it, but who lost points by leaving one is no newcomer: others would wait for
 * him every time.
 */
export const readsTutorial = (
  context: ServerContext,
  { gameId, slug }: Readonly<Match>,
  { isBot, userUuid }: MatchPlayer,
) => firstTutorialOf(slug) !== undefined && !isBot && !hasPlayed(context, userUuid, gameId);
