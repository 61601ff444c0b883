import { arenaGravity, colorFloorTileIndexAt } from '../sharedCharacter.ts';

/** How far something has fallen after this time, in units. Tiles and players fall alike. */
export const fallDepth = (fallingMs: number) => (arenaGravity / 2) * (Math.max(0, fallingMs) / 1000) ** 2;

/**
 * Standing this close to a tile that holds is enough, in units: between two inputs of the page a player runs 0.135, and
 * he may have taken that step in time.
 */
const foothold = 0.15;

/** When the last tile under these feet drops, in the time of `dropsAt`. */
export function losesGroundAt(feet: { x: number; z: number }, dropsAt: (tile: number) => number): number {
  let latest = Number.NEGATIVE_INFINITY;
  for (const x of [feet.x - foothold, feet.x + foothold]) {
    for (const z of [feet.z - foothold, feet.z + foothold]) {
      const tile = colorFloorTileIndexAt(x, z);
      if (tile >= 0) latest = Math.max(latest, dropsAt(tile));
    }
  }
  return latest;
}

/** A player runs on for so long after his own page has shown that he lost the ground. */
export const colorFloorAirMs = 450;
/** Players fall this long after their tile: their last steps may still be on the way. */
export const colorFloorGraceMs = 500;
/** This long while their phones cannot have shown the drop yet: enough for a delay of 400 ms each way. */
export const colorFloorLongestGraceMs = 1250;
