import { footballMaxPull } from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';
import type { PitchView, Point } from '../pitchView.ts';

/** CSS pixels: a shorter pull does not shoot. */
const shortestPull = 16;
/** CSS pixels around the start in which the second finger has no direction. */
const steeringDeadZone = 12;

interface Steering {
  pointerId: number;
  radius: number;
  /** Null inside the dead zone. */
  angle: number | null;
}

/** A disc is being pulled back. All lengths are canvas pixels, all angles radians on the screen with y downwards. */
export interface Pull {
  discNum: number;
  pointerId: number;
  isTouch: boolean;
  /** Where the finger went down: everything is measured from here, not from the disc. */
  start: Point;
  length: number;
  /** Last distance of the first finger, at most the longest pull. */
  fingerRadius: number;
  /** Null until the first finger has moved. */
  fingerAngle: number | null;
  aimAngle: number;
  /** The second finger. */
  steering: Steering | null;
}

export const startPull = (discNum: number, pointerId: number, isTouch: boolean, start: Point): Pull => ({
  discNum,
  pointerId,
  isTouch,
  start,
  length: 0,
  fingerRadius: 0,
  fingerAngle: null,
  aimAngle: 0,
  steering: null,
});

const fullPull = ({ scale }: PitchView) => footballMaxPull * scale;
export const minimumPull = ({ unit }: PitchView) => shortestPull * unit;
const maxPullDistance = (view: PitchView) => Math.max(fullPull(view), minimumPull(view));

export const pullPower = (view: PitchView, length: number) => Math.min(1, length / fullPull(view));

const stretch = (view: PitchView, { length }: Pull, change: number) =>
  clamp(length + change, 0, maxPullDistance(view));

/** The first finger sets power and, while it is alone, the aim. */
export function movePull(view: PitchView, pull: Pull, { x, y }: Point): Pull {
  const { aimAngle, fingerAngle, fingerRadius, start, steering } = pull;
  const dx = start.x - x;
  const dy = start.y - y;
  const radius = Math.min(Math.hypot(dx, dy), maxPullDistance(view));
  const angle = radius > 0 ? Math.atan2(dy, dx) : fingerAngle;
  const isAiming = angle !== null && (!steering || fingerAngle === null);
  return {
    ...pull,
    length: stretch(view, pull, radius - fingerRadius),
    fingerRadius: radius,
    fingerAngle: angle,
    aimAngle: isAiming ? (fingerAngle === null ? angle : aimAngle + angle - fingerAngle) : aimAngle,
  };
}

function steeringAt({ unit }: PitchView, { start }: Pull, pointerId: number, { x, y }: Point): Steering {
  const radius = Math.hypot(x - start.x, y - start.y);
  const angle = radius < steeringDeadZone * unit ? null : Math.atan2(y - start.y, x - start.x);
  return { pointerId, radius, angle };
}

export const addSteering = (view: PitchView, pull: Pull, pointerId: number, point: Point): Pull => ({
  ...pull,
  steering: steeringAt(view, pull, pointerId, point),
});

/** The second finger turns the aim around the start and changes the power by its distance. */
export function steerPull(view: PitchView, pull: Pull, point: Point): Pull {
  const before = pull.steering;
  if (!before) return pull;
  const steering = steeringAt(view, pull, before.pointerId, point);
  const hasTurned = steering.angle !== null && before.angle !== null;
  return {
    ...pull,
    steering,
    length: stretch(view, pull, steering.radius - before.radius),
    aimAngle: hasTurned ? pull.aimAngle + steering.angle! - before.angle! : pull.aimAngle,
  };
}
