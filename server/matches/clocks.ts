import { getGameDefinition } from '#rules/catalogue.ts';
import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import type { Match } from '../store/rooms.ts';

/** Starts the game's clocks, which run from the end of the intro. */
export function withClocks({ now }: ServerContext, match: Readonly<Match>): Match {
  const { introMs = 0, matchTimeLimitSeconds = null } = getGameDefinition(match.slug) ?? {};
  const startsAt = now() + introMs;
  return {
    ...match,
    state: gameModuleOrRefuse(match.slug).begin(match.state, startsAt),
    gate: null,
    endsAt: matchTimeLimitSeconds && startsAt + matchTimeLimitSeconds * 1000,
  };
}

/** When the first turn began; null while players load, and in games without a time limit. */
export function playBeganAt({ endsAt, slug }: Readonly<Match>): number | null {
  const seconds = getGameDefinition(slug)?.matchTimeLimitSeconds;
  return endsAt && seconds ? endsAt - seconds * 1000 : null;
}
