/*
 * Computes turns, deadlines and endings for two-player games as pure functions over a match state.
 * State changes return a new object, so callers must store the result. The deadline is derived
 * from the turn's start, so beginning or postponing a turn moves it too. Both ways of finishing go
 * through one function that clears the turn, and the ending is later read from the fields it sets.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { GamePlayer, TurnGameState } from '#rules/records/match.ts';
import { Refusal } from '../refusal.ts';
import type { MatchEnding, SeatedPlayer } from './module.ts';

/** Allowance for a move that was sent in time but is still on its way. */
const latencyMs = 1000;

export const isoTime = (time: number) => new Date(time).toISOString();

/**
 * Null stays null, so a turn that has not started is not given a start by a pause.
 */
export const postponeTime = (time: string | null, ms: number) => time && isoTime(Date.parse(time) + ms);

export const plainPlayer = ({ avatarUrl, id, userId }: SeatedPlayer): GamePlayer => ({
  id,
  userId,
  avatarUrl,
});

export function refuseOutOfTurn(state: TurnGameState, userId: UserId) {
  if (state.currentTurnUserId !== userId) throw new Refusal('Not your turn');
}

export const playerOnTurn = ({ currentTurnUserId }: TurnGameState) => currentTurnUserId;

function turnDueAt({ turnDurationSeconds, turnStartedAt }: TurnGameState): number | null {
  // A turn of 30 seconds that started at 12:00:00 is due at 12:00:31, because the allowance is
  // added.
  return turnStartedAt === null ? null : Date.parse(turnStartedAt) + turnDurationSeconds * 1000 + latencyMs;
}

/** The player with more points wins; equal points are a draw. */
export function finishByPoints<State extends TurnGameState>(
  state: State,
  pointsOf: (userId: UserId) => number,
  endedBy: string | null = null,
): State {
  const [first, second] = state.players.map(({ id }) => ({ id, points: pointsOf(id) }));
  // With fewer than two players there is nobody to compare, which also counts as a draw.
  const isDraw = !first || !second || first.points === second.points;
  const winnerId = isDraw ? null : first.points > second.points ? first.id : second.id;
  return { ...finishDuel(state, winnerId), endedBy };
}

/** Ends a match of two players; `winnerId` null is a draw. */
export function finishDuel<State extends TurnGameState>(state: State, winnerId: UserId | null): State {
  return { ...state, status: 'finished', currentTurnUserId: null, matchWinnerUserId: winnerId };
}

function duelEnding({ matchWinnerUserId, players, status }: TurnGameState): MatchEnding | null {
  if (status !== 'finished') return null;
  const ids = players.map(({ id }) => id);
  // In a draw both players are listed as winners and nobody as a loser.
  if (matchWinnerUserId === null) return { winners: ids, losers: [] };
  return { winners: [matchWinnerUserId], losers: ids.filter((id) => id !== matchWinnerUserId) };
}

/** Shared parts of the modules of turn-based games for two. */
export const duel = {
  begin: <State extends TurnGameState>(state: State, startsAt: number): State => ({
    ...state,
    currentTurnUserId: state.players[0]?.id ?? null,
    turnStartedAt: isoTime(startsAt),
  }),
  dueAt: turnDueAt,
  // The first player who is not the leaver wins; if there is none, the match ends as a draw.
  leave: <State extends TurnGameState>(state: State, leaverId: UserId): State =>
    finishDuel(state, state.players.find(({ id }) => id !== leaverId)?.id ?? null),
  postpone: <State extends TurnGameState>(state: State, ms: number): State => ({
    ...state,
    turnStartedAt: postponeTime(state.turnStartedAt, ms),
  }),
  ending: duelEnding,
  // Gives the start of the bot's turn in milliseconds, or null when it is not on turn.
  botTurn: ({ currentTurnUserId, turnStartedAt }: TurnGameState, userId: UserId) =>
    currentTurnUserId === userId && turnStartedAt ? Date.parse(turnStartedAt) : null,
};
