/** A finger that pulls the cue back. Lengths are in table units, times in milliseconds. */
export interface Pull {
  pointerId: number;
  /** Client position at which the finger touched the table. */
  startX: number;
  startY: number;
  /** Table units in a CSS pixel. */
  scale: number;
  /** From the finger back to its start: the shot points away from the pull. */
  dx: number;
  dy: number;
  /** Direction of the shot in radians. */
  angle: number;
  movedAt: number;
  /** The sound of the cue was played. */
  isHeard: boolean;
  /** Positions of the last moments, oldest first. */
  trail: readonly PullPoint[];
}

export interface PullPoint {
  at: number;
  distance: number;
  dx: number;
  dy: number;
  angle: number;
}

/** A shorter pull is no shot. */
export const shortestPull = 4;
/** Shorter pulls always point exactly away from the finger. */
const fineAimingFrom = 16;
/** Sideways speeds of the finger, in units per millisecond, for the finest and for direct aiming. */
const slowTurn = 0.02;
const quickTurn = 0.12;
const finestGain = 0.25;
/** A quick turn by this angle brings the cue back behind the finger. */
const realigningTurn = 0.5;
/** A thumb that leaves the screen shifts by a few pixels during this time. */
const liftMs = 60;
const liftShift = 5;

const normalizeAngle = (angle: number) => Math.atan2(Math.sin(angle), Math.cos(angle));

export function startPull(touch: Pick<Pull, 'pointerId' | 'startX' | 'startY' | 'scale'>, now: number): Pull {
  return { ...touch, dx: 0, dy: 0, angle: 0, movedAt: now, isHeard: false, trail: [] };
}

/**
 * Moves the finger. The cue follows it directly, but turns less while the finger moves slowly, as a pixel of a short
 * pull is more than a degree.
 */
export function movePull(pull: Pull, dx: number, dy: number, now: number): Pull {
  const distance = Math.hypot(dx, dy);
  const direction = Math.atan2(dy, dx);
  let angle = direction;
  if (distance > fineAimingFrom && Math.hypot(pull.dx, pull.dy) > fineAimingFrom) {
    const turn = normalizeAngle(direction - Math.atan2(pull.dy, pull.dx));
    const speed = (Math.abs(turn) * distance) / Math.max(1, now - pull.movedAt);
    const haste = Math.min(1, Math.max(0, (speed - slowTurn) / (quickTurn - slowTurn)));
    const offset = normalizeAngle(pull.angle + turn - direction);
    const kept = 1 - haste * Math.min(1, Math.abs(turn) / realigningTurn);
    angle = normalizeAngle(direction + offset * kept - turn * (1 - haste) * (1 - finestGain));
  }
  const trail = pull.trail.filter(
    ({ at }, index) => index === pull.trail.length - 1 || now - at < 4 * liftMs,
  );
  return { ...pull, dx, dy, angle, movedAt: now, trail: [...trail, { at: now, distance, dx, dy, angle }] };
}

/** What the player aimed at: without the finger's small shift while it leaves the screen. */
export function releasePull(
  { angle, dx, dy, trail }: Pull,
  now: number,
): { angle: number; distance: number } {
  const steady = trail.findLast(({ at }) => now - at >= liftMs);
  const isShift =
    steady && steady.distance > fineAimingFrom && Math.hypot(steady.dx - dx, steady.dy - dy) < liftShift;
  return isShift ? steady : { angle, distance: Math.hypot(dx, dy) };
}
