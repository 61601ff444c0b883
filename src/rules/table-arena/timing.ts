import type { UserId } from '../records/ids.ts';

/** Duration of a shot at another player. */
export const tableArenaShotMs = 1400;
/** Duration of a shot at oneself, less 100 ms. */
export const tableArenaSelfShotMs = 2100;
/** Pause between the end of a shot and the pickup of the gun. */
export const tableArenaFiringWindowMs = 2000;
/** The gun is picked up at the end of the time before a turn. */
export const tableArenaPickupMs = 1100;
/** Pause between reaching for the gun and moving the hand back. */
export const tableArenaGapMs = 650;
/** Duration of reaching, pause and moving back. */
export const tableArenaTurnLeadMs = 2 * tableArenaPickupMs + tableArenaGapMs;
/** Delay of picture and sound of the hit after a shot at oneself. */
export const tableArenaImpactDelayMs = 1600;
/** The reloaded shells are shown at the end of the time before a turn. */
export const tableArenaLoadRevealMs = 3000;

export interface TableArenaShot {
  /** Increases with every shot of a match. */
  sequence?: number;
  round?: number;
  shooterUserId: UserId;
  targetUserId: UserId;
  shell: 'live' | 'blank';
}

export type TableArenaPhase = 'ready' | 'loadReveal' | 'firing' | 'dwell' | 'pickup';

/** ISO text; without a start time the turn is running. */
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

/** The shooter has another turn at once: after a blank at oneself, or with extra shots. */
export function isInstantSelfFire(
  lastShot: TableArenaShot | null | undefined,
  extraShotsRemaining: number,
): boolean {
  const isBlankAtSelf = lastShot?.shell === 'blank' && lastShot.shooterUserId === lastShot.targetUserId;
  return extraShotsRemaining > 0 || isBlankAtSelf;
}

/** What the table shows before a turn starts. */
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

/** Identifies a shot within the match; null without a shot. */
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
