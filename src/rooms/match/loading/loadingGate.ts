/*
 * Builds a gate from the match state for the time before the server has sent its own, and computes
 * the seconds of its countdown. Both measure against the server's clock.
 */
import { getServerNow } from '#core/match/clock.ts';
import {
  type GameState,
  type LoadingGate,
  type LoadingGatePlayer,
  loadingGateDeadlineMs,
  type MatchReference,
} from '#rules/records/match.ts';

/**
 * Everyone starts as not ready; entries without an id are left out, and players that are not an
 * array give an empty list.
 */
export function gateMembersFromState({ players }: GameState): LoadingGatePlayer[] {
  if (!Array.isArray(players)) return [];
  return players
    .filter((player) => player.id)
    .map(({ id, userId, avatarUrl }) => ({ userUuid: id, userId, avatarUrl, isReady: false }));
}

interface GatedMatch extends MatchReference {
  gameSlug: string;
  state: GameState;
  serverTime?: number;
}

/** Used until the server reports who is ready. */
export function createInitialLoadingGate({
  roomId,
  matchId,
  gameSlug,
  state,
  serverTime,
}: GatedMatch): LoadingGate {
  return {
    roomId,
    matchId,
    gameSlug,
    phase: 'waiting',
    players: gateMembersFromState(state),
    deadlineAt: getServerNow() + loadingGateDeadlineMs,
    serverTime: serverTime ?? getServerNow(),
  };
}

/**
 * Rounded up and held at zero: 1200 ms left gives 2, 1 ms gives 1, and a passed deadline gives 0.
 */
export const loadingGateSecondsLeft = (deadlineAt: number) =>
  Math.max(0, Math.ceil((deadlineAt - getServerNow()) / 1000));
