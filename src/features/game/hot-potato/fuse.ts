import { type HotPotatoState, throwTravelMs } from '#rules/hot-potato/state.ts';

/** Flight of the camera to the players in the first round, before the countdown. */
export const hotPotatoFlyInMs = 2800;
const hotPotatoCountdownFrom = 3;
export const hotPotatoIntroMs = hotPotatoFlyInMs + 1000 * hotPotatoCountdownFrom;
/** The camera is in place this long before the intro. */
const hotPotatoIntroLeadMs = 400;

export interface FuseReading {
  remainingMs: number;
  /** 1 to 0. */
  remainingRatio: number;
  remainingSeconds: number;
  fuseStarted: boolean;
}

/** When the fuse starts to burn, in milliseconds since the epoch. */
export const getHotPotatoFuseStart = ({ turnStartedAt }: Pick<HotPotatoState, 'turnStartedAt'>) =>
  turnStartedAt === null ? null : Date.parse(turnStartedAt);

export function computeHotPotatoFuse(
  state: Pick<HotPotatoState, 'turnStartedAt' | 'turnDurationSeconds'>,
  now: number,
): FuseReading {
  const start = getHotPotatoFuseStart(state);
  const fuseStarted = start !== null && now >= start;
  const lengthMs = Math.max(1, 1000 * state.turnDurationSeconds);
  const remainingMs = fuseStarted ? Math.max(0, start + lengthMs - now) : lengthMs;
  return {
    remainingMs,
    remainingRatio: remainingMs / lengthMs,
    remainingSeconds: remainingMs / 1000,
    fuseStarted,
  };
}

/** Whether a throw reaches the server before the bomb explodes there. Nobody may throw after the end of the fuse. */
export function canThrowArrive(
  state: Pick<HotPotatoState, 'turnStartedAt' | 'turnDurationSeconds'>,
  now: number,
  travelMs: number,
): boolean {
  return computeHotPotatoFuse(state, now).remainingMs > Math.max(0, travelMs - throwTravelMs);
}

export interface IntroPhase {
  countdown: number | null;
  introActive: boolean;
}

/** The first round begins with a flight of the camera and a countdown to the fuse. */
export function getHotPotatoIntroPhase(
  state: Pick<HotPotatoState, 'status' | 'currentRound' | 'turnStartedAt'>,
  now: number,
): IntroPhase {
  const start = getHotPotatoFuseStart(state);
  const leftMs = (start ?? 0) - now;
  const introActive =
    state.status === 'playing' &&
    state.currentRound === 1 &&
    leftMs > 0 &&
    leftMs <= hotPotatoIntroMs + hotPotatoIntroLeadMs;
  const countdown = Math.ceil(leftMs / 1000);
  return { introActive, countdown: introActive && countdown <= hotPotatoCountdownFrom ? countdown : null };
}

const defaultPanicSeconds = 5;

const smooth = (value: number) => {
  const share = Math.min(1, Math.max(0, value));
  return share * share * (3 - 2 * share);
};

/** From 1 (calm) to 5 (panic), which is reached in the middle of the fuse's last stretch. */
export function getBombUrgency(remainingSeconds: number, panicSeconds: number | undefined): number {
  const stretch = Math.max(1, panicSeconds || defaultPanicSeconds);
  if (remainingSeconds > stretch) return 1;
  const burnt = (stretch - Math.max(0, remainingSeconds)) / stretch;
  if (burnt < 0.25) return 1 + smooth(burnt / 0.25);
  return burnt < 0.5 ? 2 + 3 * smooth((burnt - 0.25) / 0.25) : 5;
}

const beepBaseIntervalMs = 1000;
const beepShortestIntervalMs = 80;

export const getBeepIntervalMs = (remainingSeconds: number, panicSeconds: number | undefined) =>
  Math.max(beepShortestIntervalMs, beepBaseIntervalMs / getBombUrgency(remainingSeconds, panicSeconds));

const bombPulsePerUrgency = 2.4;

/** Pulses in a second. */
export const getBombPulseRate = (remainingSeconds: number, panicSeconds: number | undefined) =>
  bombPulsePerUrgency * getBombUrgency(remainingSeconds, panicSeconds);

export const getBombLightIntensity = (remainingSeconds: number, panicSeconds: number | undefined) =>
  1.2 + (4.5 * (getBombUrgency(remainingSeconds, panicSeconds) - 1)) / 4;
