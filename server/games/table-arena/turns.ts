import type { UserId } from '#rules/records/ids.ts';
import {
  tableArenaFiringWindowMs,
  tableArenaLoadRevealMs,
  tableArenaPickupMs,
} from '#rules/table-arena/timing.ts';
import type { Moment } from '../module.ts';
import { isoTime } from '../turns.ts';
import { loadGun, type ServerState } from './load.ts';

export const livingIds = ({ players }: ServerState) =>
  players.filter(({ isAlive }) => isAlive).map(({ id }) => id);

/** The living players after this one, in the order of their turns; he himself comes last if he is alive. */
export function idsAfter({ players }: ServerState, userId: UserId): UserId[] {
  const place = players.findIndex(({ id }) => id === userId);
  const ordered = [...players.slice(place + 1), ...players.slice(0, place + 1)];
  return ordered.filter(({ isAlive }) => isAlive).map(({ id }) => id);
}

/** The turn goes on or passes after the animation of what happened, which takes `shownMs`. */
export function nextTurn(
  state: ServerState,
  isSamePlayer: boolean,
  shownMs: number,
  { now, random }: Moment,
): ServerState {
  const userId = state.currentTurnUserId ?? '';
  if (state.shells.length > 0 && isSamePlayer) {
    return { ...state, turnStartedAt: isoTime(now + shownMs), loadRevealEndsAt: null, firesAt: null };
  }
  const passed = isSamePlayer ? state : passTurn(state, userId);
  const lying = { ...passed, gunPickedUp: false, gunPickupEndsAt: null, firesAt: null };
  const restMs = shownMs + tableArenaFiringWindowMs;
  if (state.shells.length > 0) {
    const turnStartedAt = isoTime(now + restMs + tableArenaPickupMs);
    return { ...lying, turnStartedAt, loadRevealEndsAt: null };
  }
  const turnStartedAt = isoTime(now + restMs + tableArenaLoadRevealMs);
  return { ...loadGun(lying, random), turnStartedAt, loadRevealEndsAt: turnStartedAt };
}

function passTurn(state: ServerState, userId: UserId): ServerState {
  const waiting = new Set(state.pendingSkipPlayerIds);
  const order = idsAfter(state, userId);
  // Everybody may be skipped; then the first one plays after all.
  const next = order.find((id) => !waiting.delete(id)) ?? order[0] ?? null;
  const isSkipped = (id: UserId) => state.pendingSkipPlayerIds.includes(id) && !waiting.has(id);
  const playedIds = state.playedIds.filter((id) => id !== next && !isSkipped(id));
  return {
    ...state,
    currentTurnUserId: next,
    playedIds: next ? [...playedIds, next] : playedIds,
    pendingSkipPlayerIds: [...waiting],
    extraShotsRemaining: 0,
    known: null,
  };
}

/** Ends the match when at most one player is alive; null otherwise. */
export function finishIfDecided(state: ServerState): ServerState | null {
  const living = livingIds(state);
  if (living.length > 1) return null;
  return {
    ...state,
    status: 'finished',
    currentTurnUserId: null,
    matchWinnerUserId: living[0] ?? null,
    endedBy: 'last_standing',
    firesAt: null,
  };
}
