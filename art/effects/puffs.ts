import type { Paint } from './canvas.ts';

/** A soft ball of smoke or fire; the cell runs from -1 to 1 in x and y, y upwards and z towards the viewer. */
export interface Puff {
  x: number;
  y: number;
  z: number;
  radius: number;
}

const toLight = [-0.5, 0.66, 0.56] as const;
const clear: Paint = [0, 0, 0, 0];

/** Balls nearer than this are blended into each other. */
const melting = 0.09;

/** Signed distance to the surface of all balls together. */
function distanceTo(puffs: readonly Puff[], x: number, y: number, z: number): number {
  let sum = 0;
  for (const puff of puffs) {
    const distance = Math.sqrt((x - puff.x) ** 2 + (y - puff.y) ** 2 + (z - puff.z) ** 2) - puff.radius;
    sum += Math.exp(-distance / melting);
  }
  return -melting * Math.log(sum);
}

const nudge = 0.01;

/** `shade` receives how much the surface faces the light, from 0 to 1. */
export const paintPuffs =
  (puffs: readonly Puff[], shade: (light: number) => Paint) =>
  (x: number, y: number): Paint => {
    let z = 1.3;
    while (z > -1) {
      const distance = distanceTo(puffs, x, y, z);
      if (distance < 0.004) break;
      z -= distance;
    }
    if (z <= -1) return clear;
    const here = distanceTo(puffs, x, y, z);
    const normal = [
      distanceTo(puffs, x + nudge, y, z) - here,
      distanceTo(puffs, x, y + nudge, z) - here,
      distanceTo(puffs, x, y, z + nudge) - here,
    ];
    const length = Math.hypot(...normal);
    const light = toLight.reduce((sum, part, i) => sum + (part * normal[i]!) / length, 0);
    return shade(0.5 + 0.5 * light);
  };
