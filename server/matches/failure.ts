import type { ServerContext } from '../context.ts';
import { GameFailure } from '../games/failure.ts';
import { finishMatch } from './finish.ts';

export const failureNotice = 'در این بازی خطایی پیش آمد؛ بازی لغو شد و امتیازی کم یا زیاد نشد.';

/** Cancels the match after an error of its game, so that its players are free again. Throws any other error. */
export function cancelFailedMatch(context: ServerContext, matchId: string, error: unknown) {
  if (!(error instanceof GameFailure)) throw error;
  const match = context.store.matches.get(matchId);
  if (!match) return;
  finishMatch(context, match, null, failureNotice);
  console.error(`[matches] a match of ${match.slug} has failed and is cancelled`, error.cause);
}
