import { clamp, vectorLength } from '../plane.ts';
import type { FootballBody, FootballDisc } from './football.ts';
import { footballDiscRadius } from './pitch.ts';

export interface FootballImpactEvent {
  /** "kick": disc and ball, "clack": two discs, "bounce": a wall. */
  kind: 'kick' | 'bounce' | 'post' | 'clack';
  /** Closing speed, units per second. */
  impact: number;
  /** Contact point. */
  x: number;
  y: number;
  /** Unit vector in which the effect moves. */
  nx: number;
  ny: number;
  slideSpeed?: number;
  discWall?: boolean;
}

/** Receives a change of a disc's spin in radians per second. */
export type DiscSpinListener = (discId: string, spinChange: number) => void;

/** Callbacks for collisions; corrections of overlaps after a shot have none. */
export interface ImpactListeners {
  events?: FootballImpactEvent[];
  onDiscSpin?: DiscSpinListener;
}

export const kickEventMinimum = 12;
export const impactEventMinimum = 28;
export const spinMinTangentialSpeed = 1;
/** Largest spin per unit of impulse. */
export const spinFrictionFactor = 0.04;

export function recordImpact(events: FootballImpactEvent[] | undefined, event: FootballImpactEvent): void {
  const minimum = event.kind === 'kick' ? kickEventMinimum : impactEventMinimum;
  if (event.impact >= minimum) events?.push(event);
}

/** `nx`, `ny`: the wall's normal towards the pitch. Call it before the bounce changes the disc's velocity. */
export function recordDiscWallBounce(
  events: FootballImpactEvent[] | undefined,
  disc: FootballBody,
  x: number,
  y: number,
  nx: number,
  ny: number,
): void {
  const approach = -(disc.vx * nx + disc.vy * ny);
  const slide = disc.vy * nx - disc.vx * ny;
  const lift = Math.max(0.4 * approach, 0.55 * Math.abs(slide));
  const flightX = nx * lift - ny * slide;
  const flightY = ny * lift + nx * slide;
  const length = vectorLength(flightX, flightY) || 1;
  recordImpact(events, {
    kind: 'bounce',
    impact: approach,
    x,
    y,
    nx: flightX / length,
    ny: flightY / length,
    slideSpeed: Math.abs(slide),
    discWall: true,
  });
}

/** `tangential`: speed along the surface; the impulse limits the spin that friction can cause. */
export function applyDiscSpin(
  onDiscSpin: DiscSpinListener | undefined,
  disc: FootballDisc,
  tangential: number,
  impulse: number,
  factor = spinFrictionFactor,
): void {
  if (!onDiscSpin || impulse <= 0 || Math.abs(tangential) < spinMinTangentialSpeed) return;
  const bound = impulse * factor;
  onDiscSpin(disc.id, (2 * clamp(tangential / 3, -bound, bound)) / footballDiscRadius);
}
