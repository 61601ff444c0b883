import { arenaGravity } from '../sharedCharacter.ts';

/** How far something has fallen after this time, in units. Tiles and players fall alike. */
export const fallDepth = (fallingMs: number) => (arenaGravity / 2) * (Math.max(0, fallingMs) / 1000) ** 2;

/**
 * Players fall this long after their tile. With a delay of 150 ms each way, a phone shows the drop 150 ms late, and the
 * last step made before it arrives 150 ms later again, plus the 50 ms between two inputs.
 */
export const colorFloorGraceMs = 500;
