/*
 * Plugs the game into the realtime server: it declares the one setting, builds the state of a new
 * match and starts its world. The world gets a function instead of a finished floor, so the chosen
 * mode starts at the time that the world passes in.
 */
import { z } from 'zod';
import { characterPlayer } from '../../realtime/characterPlayers.ts';
import type { RealtimeGame } from '../../realtime/game.ts';
import { ColorStages } from './colorStages.ts';
import { FallingTiles } from './fallingTiles.ts';
import { FloorWorld } from './floorWorld.ts';

/** Players run on coloured tiles that drop; the last one on the floor wins. */
export const colorFloor = {
  settings: { fallingTiles: z.boolean('fallingTiles must be a boolean').default(false) },
  create: ({ players }) => ({
    game: 'color_floor',
    status: 'playing',
    players: players.map(characterPlayer),
    score: {},
  }),
  begin: (start) =>
    new FloorWorld(start, (now) =>
      start.settings.fallingTiles ? new FallingTiles(now, start.random) : new ColorStages(now, start.random),
    ),
} satisfies RealtimeGame;
