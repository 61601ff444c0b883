import { Spherical, Vector3 } from 'three';

const quarter = Math.PI / 2;
const poleGap = 1e-6;

/** The next axis-aligned view after a drag by (dx, dy) pixels. */
export function turnView(from: Spherical, dx: number, dy: number): Spherical {
  const { x, y, z } = new Vector3().setFromSpherical(from);
  const isVertical = Math.abs(y) > Math.max(Math.abs(x), Math.abs(z));
  const side = isVertical ? Math.sign(y) : 0;
  const goal = new Spherical(from.radius, quarter, Math.round(from.theta / quarter) * quarter);
  if (Math.abs(dx) >= Math.abs(dy)) goal.theta -= Math.sign(dx) * quarter;
  else if (side === 0) goal.phi = dy > 0 ? poleGap : Math.PI - poleGap;
  else if (Math.sign(dy) === side) goal.theta += Math.PI;
  return goal;
}

/** The shorter way from one azimuth to another. */
export function shortestTurn(from: number, to: number): number {
  const full = 2 * Math.PI;
  const turn = (to - from + Math.PI) % full;
  return (turn < 0 ? turn + full : turn) - Math.PI;
}
