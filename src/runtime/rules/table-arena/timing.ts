/** Length of a shot at another player. */
export const tableArenaShotMs = 1400;
/** A shot at oneself lasts this and 100 ms more. */
export const tableArenaSelfShotMs = 2100;
/** Rest between the end of a shot and the pickup of the gun. */
export const tableArenaFiringWindowMs = 2000;
/** The gun is picked up in the last part of the time before a turn. */
export const tableArenaPickupMs = 1100;
/** Hold between the reach for the gun and the return of the hand. */
export const tableArenaGapMs = 650;
/** Reach, hold and return together. */
export const tableArenaTurnLeadMs = 2 * tableArenaPickupMs + tableArenaGapMs;
/** Delay before the hit of a shot at oneself is shown and heard. */
export const tableArenaImpactDelayMs = 1600;
/** The reloaded shells are shown in the last part of the time before a turn. */
export const tableArenaLoadRevealMs = 3000;

export interface TableArenaShot {
  /** Grows with every shot of a match. */
  sequence?: number;
  round?: number;
  shooterUserId: string;
  targetUserId: string;
  shell: 'live' | 'blank';
}

export type TableArenaPhase = 'ready' | 'loadReveal' | 'firing' | 'dwell' | 'pickup';

/** ISO text; no start time means that the turn runs. */
type TurnStart = string | null | undefined;

function getTimeLeft(turnStartedAt: TurnStart, now: number): number {
  const start = turnStartedAt ? Date.parse(turnStartedAt) : Number.NaN;
  return Number.isNaN(start) ? 0 : start - now;
}

export function hasTurnStarted(turnStartedAt: TurnStart, now: number): boolean {
  return getTimeLeft(turnStartedAt, now) <= 0;
}

export function isPickupOpen(turnStartedAt: TurnStart, now: number): boolean {
  return getTimeLeft(turnStartedAt, now) <= tableArenaPickupMs;
}

/** The shooter goes on at once: after a blank at oneself, or with extra shots. */
export function isInstantSelfFire(
  lastShot: TableArenaShot | null | undefined,
  extraShotsRemaining: number,
): boolean {
  const isBlankAtSelf = lastShot?.shell === 'blank' && lastShot.shooterUserId === lastShot.targetUserId;
  return extraShotsRemaining > 0 || isBlankAtSelf;
}

/** What the table shows in the time before a turn starts. */
export function getTableArenaPhase(
  turnStartedAt: TurnStart,
  lastShot: TableArenaShot | null | undefined,
  now: number,
  loadRevealEndsAt?: string | null,
  extraShotsRemaining = 0,
): TableArenaPhase {
  const left = getTimeLeft(turnStartedAt, now);
  if (left <= 0) return 'ready';
  if (loadRevealEndsAt && left <= tableArenaLoadRevealMs) return 'loadReveal';
  if (!loadRevealEndsAt && isInstantSelfFire(lastShot, extraShotsRemaining)) return 'firing';
  if (!lastShot) return 'pickup';
  const restLeft = left - (loadRevealEndsAt ? tableArenaLoadRevealMs : tableArenaPickupMs);
  if (restLeft > tableArenaFiringWindowMs) return 'firing';
  return restLeft > 0 ? 'dwell' : 'pickup';
}

/** Tells two shots apart; null without a shot. */
export function tableArenaShotKey(
  lastShot: TableArenaShot | null | undefined,
  shellsRemaining = 0,
): string | null {
  if (!lastShot) return null;
  const { sequence, round = 0, shooterUserId, targetUserId, shell } = lastShot;
  return Number.isFinite(sequence)
    ? `s:${sequence}`
    : [round, shooterUserId, targetUserId, shell, shellsRemaining].join(':');
}

export function tableArenaShotDurationMs(lastShot: TableArenaShot | null | undefined): number {
  const isAtSelf = lastShot && lastShot.shooterUserId === lastShot.targetUserId;
  return isAtSelf ? tableArenaSelfShotMs + 100 : tableArenaShotMs;
}
