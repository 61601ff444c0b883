import { arenaGravity } from '../sharedCharacter.ts';

/** How far something has fallen after this time, in units. Tiles and players fall alike. */
export const fallDepth = (fallingMs: number) => (arenaGravity / 2) * (Math.max(0, fallingMs) / 1000) ** 2;
