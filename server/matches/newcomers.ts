import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { scoreKey } from '../store/games.ts';
import type { Match, MatchPlayer } from '../store/rooms.ts';

/** Only the latest results are kept, so an old player may be known by his points alone. */
function hasPlayed({ store }: ServerContext, userId: UserId, gameId: string): boolean {
  const { score = 0 } = store.gameScores.get(scoreKey(userId, gameId)) ?? {};
  const results = store.matchResults.find('user', userId);
  return (
    score > 0 ||
    results.some((result) => result.gameId === gameId && (result.outcome !== 'cancelled' || result.score < 0))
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
