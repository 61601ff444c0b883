import type { UserId } from '#rules/records/ids.ts';
import type { TurnGameState } from '#rules/records/match.ts';

export interface TurnMark {
  /** UUID of the player on turn. */
  playerId: UserId | null;
  /** ISO text; without it the mark shows no time. */
  startedAt?: string;
  durationSeconds: number;
}

/** For games in which players take turns. */
export const markTurn = (state: TurnGameState): TurnMark => ({
  playerId: state.currentTurnUserId,
  startedAt: state.turnStartedAt ?? undefined,
  durationSeconds: state.turnDurationSeconds,
});

export const markNobody = () => null;

export const isOnTurn = (state: TurnGameState, userId: UserId) =>
  state.status === 'playing' && state.currentTurnUserId === userId;

export const noLine = () => null;

/** Text about the winner, for games that show one. */
export function winnerLine(
  { matchWinnerUserId, status }: TurnGameState,
  nameByPlayerId: ReadonlyMap<UserId, string>,
): string | null {
  if (status !== 'finished') return null;
  if (!matchWinnerUserId) return 'بازی تمام شد.';
  return `${nameByPlayerId.get(matchWinnerUserId) || 'بازیکن'} برنده شد.`;
}
