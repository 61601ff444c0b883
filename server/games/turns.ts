import type { GamePlayer, TurnGameState } from '#runtime/rules/records/match.ts';
import { Refusal } from '../refusal.ts';
import type { MatchEnding, SeatedPlayer } from './module.ts';

/** A move sent in the last moment may still be on its way. */
const latencyMs = 1000;

export const isoTime = (time: number) => new Date(time).toISOString();

export const postponeTime = (time: string | null, ms: number) => time && isoTime(Date.parse(time) + ms);

export const plainPlayer = ({ avatarUrl, id, userId }: SeatedPlayer): GamePlayer => ({
  id,
  userId,
  avatarUrl,
});

export function refuseOutOfTurn(state: TurnGameState, userId: string) {
  if (state.currentTurnUserId !== userId) throw new Refusal('Not your turn');
}

export function turnDueAt({ turnDurationSeconds, turnStartedAt }: TurnGameState): number | null {
  return turnStartedAt === null ? null : Date.parse(turnStartedAt) + turnDurationSeconds * 1000 + latencyMs;
}

export function turnOf({ currentTurnUserId, turnStartedAt }: TurnGameState, userId: string): number | null {
  return currentTurnUserId === userId && turnStartedAt ? Date.parse(turnStartedAt) : null;
}

/** The end of a match of two. */
export function finishDuel<State extends TurnGameState>(state: State, winnerId: string | null): State {
  return { ...state, status: 'finished', currentTurnUserId: null, matchWinnerUserId: winnerId };
}

export function forfeitDuel<State extends TurnGameState>(state: State, leaverId: string): State {
  return finishDuel(state, state.players.find(({ id }) => id !== leaverId)?.id ?? null);
}

export function duelEnding({ matchWinnerUserId, players, status }: TurnGameState): MatchEnding | null {
  if (status !== 'finished') return null;
  const ids = players.map(({ id }) => id);
  if (matchWinnerUserId === null) return { winners: ids, losers: [] };
  return { winners: [matchWinnerUserId], losers: ids.filter((id) => id !== matchWinnerUserId) };
}
