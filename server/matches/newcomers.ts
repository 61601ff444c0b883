import { firstTutorialOf } from '#rules/firstTutorials.ts';
import type { ServerContext } from '../context.ts';
import { scoreKey } from '../store/games.ts';
import type { Match, MatchPlayer } from '../store/rooms.ts';

/** True for a person who has never finished a match of this game, if its tutorial opens by itself. */
export const readsTutorial = (
  { store }: ServerContext,
  { gameId, slug }: Readonly<Match>,
  { isBot, userUuid }: MatchPlayer,
) => firstTutorialOf(slug) !== undefined && !isBot && !store.gameScores.get(scoreKey(userUuid, gameId));
