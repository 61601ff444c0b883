import { useEffect, useState } from 'react';
import { getGameNow } from '#core/match/clock.ts';
import type { TableArenaState } from '#rules/table-arena/state.ts';
import {
  getTableArenaPhase,
  hasTurnStarted,
  isPickupOpen,
  type TableArenaPhase,
  tableArenaPickupMs,
} from '#rules/table-arena/timing.ts';

const pollMs = 100;
const peekNoticeMs = 2800;

/** What the table's clocks allow at this moment. */
export interface TableMoment {
  phase: TableArenaPhase;
  hasTurnStarted: boolean;
  isPickupOpen: boolean;
  hasPickupEnded: boolean;
  /** End of the current player's look at the shell, milliseconds since the epoch; 0 when nobody looks. */
  peekEndsAt: number;
  /** The player who looked at the shell is told what he saw. */
  isPeekTold: boolean;
}

const timeOf = (time: string | null | undefined) => (time && Date.parse(time)) || 0;

export const pickupEndOf = ({ gunPickupEndsAt }: TableArenaState) => timeOf(gunPickupEndsAt);

function readTableMoment(state: TableArenaState, now: number): TableMoment {
  const { currentTurnUserId, extraShotsRemaining, lastItemUse, lastShot, loadRevealEndsAt } = state;
  const { status, turnStartedAt } = state;
  const peekEnd = lastItemUse?.kind === 'peek' ? timeOf(lastItemUse.presentationEndsAt) : 0;
  const isPeeking = status === 'playing' && lastItemUse?.playerId === currentTurnUserId && now < peekEnd;
  const toldAt = peekEnd - tableArenaPickupMs;
  return {
    phase: getTableArenaPhase(turnStartedAt, lastShot, now, loadRevealEndsAt, extraShotsRemaining),
    hasTurnStarted: hasTurnStarted(turnStartedAt, now),
    isPickupOpen: isPickupOpen(turnStartedAt, now),
    hasPickupEnded: now >= pickupEndOf(state),
    peekEndsAt: isPeeking ? peekEnd : 0,
    isPeekTold: now >= toldAt && now < toldAt + peekNoticeMs,
  };
}

/** Renders again only when the clocks allow something else. */
export function useTableMoment(state: TableArenaState): TableMoment {
  const [, setSeen] = useState('');
  useEffect(() => {
    const poll = () => setSeen(Object.values(readTableMoment(state, getGameNow())).join());
    poll();
    const timer = setInterval(poll, pollMs);
    return () => clearInterval(timer);
  }, [state]);
  return readTableMoment(state, getGameNow());
}
