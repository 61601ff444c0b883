import { useEffect, useReducer } from 'react';
import { getGameNow, getServerNow } from '#core/match/clock.ts';

type Time = string | number;

export interface SeatTimes {
  isCurrentTurn: boolean;
  isConnected: boolean;
  /** End of a disconnected player's grace period. */
  disconnectedUntil?: Time;
  turnStartedAt?: Time;
  turnDurationSeconds?: number;
}

export interface SeatClock {
  isActiveTurn: boolean;
  /** It will be the player's turn at a later time: after a replay or an intro. */
  isWaitingForTurn: boolean;
  /** Remaining share of the turn's time, 0 to 100; null without a turn clock. */
  turnPercent: number | null;
  /** Remaining seconds of the grace period; null while the player is connected. */
  offlineSeconds: number | null;
}

function toMilliseconds(time: Time | undefined): number | null {
  const milliseconds = time === undefined ? Number.NaN : new Date(time).getTime();
  return Number.isNaN(milliseconds) ? null : milliseconds;
}

/** `gameNow` stands still while developers have paused the match, `now` does not. */
export function readSeatClock(times: SeatTimes, gameNow: number, now: number): SeatClock {
  const { isCurrentTurn, isConnected, turnDurationSeconds = 0 } = times;
  const turnStart = toMilliseconds(times.turnStartedAt);
  const graceEnd = toMilliseconds(times.disconnectedUntil);
  const hasBegun = turnStart === null || gameNow >= turnStart;
  const isActiveTurn = isCurrentTurn && hasBegun;
  const total = turnDurationSeconds * 1000;
  const hasBar = isActiveTurn && turnStart !== null && total > 0;
  return {
    isActiveTurn,
    isWaitingForTurn: isCurrentTurn && !hasBegun,
    turnPercent: hasBar ? (Math.max(0, total - (gameNow - turnStart)) / total) * 100 : null,
    offlineSeconds: isConnected || graceEnd === null ? null : Math.max(0, Math.ceil((graceEnd - now) / 1000)),
  };
}

/** Updates the values, and renders the seat, only while a timer is running. */
export function useSeatClock(times: SeatTimes): SeatClock {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const clock = readSeatClock(times, getGameNow(), getServerNow());
  const isTurnMoving = clock.turnPercent !== null || clock.isWaitingForTurn;
  const period = isTurnMoving ? 200 : clock.offlineSeconds !== null ? 1000 : null;

  useEffect(() => {
    if (period === null) return;
    const timer = setInterval(redraw, period);
    return () => clearInterval(timer);
  }, [period]);

  return clock;
}

export function turnBarColorClass(percent: number): string {
  if (percent > 50) return 'bg-sky-400';
  if (percent > 30) return 'bg-yellow-400';
  return percent > 15 ? 'bg-orange-500' : 'bg-red-500';
}

export const formatCountdown = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
