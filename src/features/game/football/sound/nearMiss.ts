import type { FootballBody, FootballSide } from '#rules/football/football.ts';
import {
  footballBallRadius,
  footballMouthLeft,
  footballMouthRight,
  footballPitchHeight,
  isInFootballMouth,
} from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';
import { playFootballCue } from './cues.ts';
import { easeTension, isTensionLocked, lockTension, raiseTension, resetTension } from './tension.ts';

/** What the crowd has seen of one shot. */
export interface NearMissTracker {
  attackEnd: 'top' | 'bottom';
  disappointmentPlayed: boolean;
  /** How near the ball has come to the goal: 0 outside the near zone, 1 at the line. */
  peakProximity: number;
}

const nearZone = 0.16 * footballPitchHeight;
const atTheLine = 1.2 * footballBallRadius;
/** Beside the goal mouth, where the crowd still hopes. */
const hopefulMargin = 3.5 * footballBallRadius;
/** Pitch units per second. */
const approachSpeed = 8;

const proximityAt = (distance: number) => clamp(1 - (distance - atTheLine) / (nearZone - atTheLine), 0, 1);

export function createNearMissTracker(shooterSide: FootballSide): NearMissTracker {
  resetTension();
  return {
    attackEnd: shooterSide === 'home' ? 'top' : 'bottom',
    disappointmentPlayed: false,
    peakProximity: 0,
  };
}

function disappoint(tracker: NearMissTracker) {
  if (tracker.disappointmentPlayed) return;
  tracker.disappointmentPlayed = true;
  lockTension();
  playFootballCue('almostDisappointment');
}

/** Call it after each step of the simulation; `impactKinds` are those of the step. */
export function trackNearMiss(
  tracker: NearMissTracker,
  { x, y, vy }: FootballBody,
  impactKinds: readonly string[],
  scored: boolean,
) {
  if (scored) return lockTension();
  const isTop = tracker.attackEnd === 'top';
  /** From the attacked goal line, positive on the pitch. */
  const depth = isTop ? y : footballPitchHeight - y;
  const distance = Math.abs(depth);
  if (impactKinds.includes('post') && distance <= 1.15 * nearZone) {
    return disappoint(tracker);
  }
  if (impactKinds.includes('bounce') && depth < 2.5 * footballBallRadius && !isInFootballMouth(x)) {
    return disappoint(tracker);
  }
  if (tracker.disappointmentPlayed || isTensionLocked()) return;
  if (x <= footballMouthLeft - hopefulMargin || x >= footballMouthRight + hopefulMargin) return;
  const approach = isTop ? -vy : vy;
  if (approach <= approachSpeed && distance > 0.55 * nearZone) return;
  const proximity = proximityAt(distance);
  tracker.peakProximity = Math.max(tracker.peakProximity, proximity);
  raiseTension(proximity);
}

/** Call it when everything stands still. */
export function resolveNearMiss(tracker: NearMissTracker, scored: boolean) {
  if (scored) lockTension();
  else if (tracker.peakProximity >= 0.85) disappoint(tracker);
  else easeTension();
}
