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
  /** Unit direction in which the effect flies. */
  nx: number;
  ny: number;
  slideSpeed?: number;
  discWall?: boolean;
}

/** Gets a change of a disc's spin in radians per second. */
export type DiscSpinListener = (discId: string, spinChange: number) => void;

/** Who hears of a collision; the silent pushes that tidy up after a shot have no listeners. */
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

/** `nx`, `ny`: the wall's normal into the play. Call it before the bounce changes the disc's velocity. */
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

/** `tangential`: speed along the surface; friction can turn the disc no more than the impulse allows. */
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
