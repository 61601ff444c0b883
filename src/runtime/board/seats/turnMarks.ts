import type { TurnGameState } from '#runtime/rules/records/match.ts';

export interface TurnMark {
  /** UUID of the player on turn. */
  playerId: string | null;
  /** ISO; missing: the mark shows no time. */
  startedAt?: string;
  durationSeconds: number;
}

/** For games in which the players move one after the other. */
export const markTurn = (state: TurnGameState): TurnMark => ({
  playerId: state.currentTurnUserId,
  startedAt: state.turnStartedAt ?? undefined,
  durationSeconds: state.turnDurationSeconds,
});

export const markNobody = () => null;

export const isOnTurn = (state: TurnGameState, userId: string) =>
  state.status === 'playing' && state.currentTurnUserId === userId;

export const noLine = () => null;

/** Who has won, for the games that tell it in words. */
export function winnerLine(
  { matchWinnerUserId, status }: TurnGameState,
  nameByPlayerId: ReadonlyMap<string, string>,
): string | null {
  if (status !== 'finished') return null;
  if (!matchWinnerUserId) return 'بازی تمام شد.';
  return `${nameByPlayerId.get(matchWinnerUserId) || 'بازیکن'} برنده شد.`;
}
