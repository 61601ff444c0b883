import { isStaffRole } from '#rules/sharedRules.ts';
import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { readSettings } from '../settings.ts';
import type { MatchPlayer } from '../store/rooms.ts';
import { finishMatch } from './finish.ts';

const notice = 'برنامه موقتاً بسته شد؛ این بازی لغو شد و امتیازی کم یا زیاد نشد.';

/**
 * Cancels the matches of players whom the closing message of the app keeps from playing on. Staff may go on, and a
 * decided match keeps its result.
 */
export function cancelMatchesDuringLockdown(context: ServerContext) {
  const { store } = context;
  if (!readSettings(store).lockdown.enabled) return;
  const isLockedOut = ({ hasLeft, isBot, userUuid }: MatchPlayer) =>
    !hasLeft && !isBot && !isStaffRole(store.users.get(userUuid)?.role);
  for (const match of [...store.matches.all()]) {
    if (!match.players.some(isLockedOut)) continue;
    const ending = gameModuleOrRefuse(match.slug).ending(match.state);
    finishMatch(context, match, ending, ending ? undefined : notice);
  }
}
