/*
 * Ties each real-time slug to its game. The record's type makes a forgotten slug a compile error,
 * while the exported map accepts any string and yields undefined for others.
 */
import type { RealtimeSlug } from '#rules/records/realtime.ts';
import { arena3d } from '../games/arena-3d/arena3d.ts';
import { colorFloor } from '../games/color-floor/colorFloor.ts';
import { laserRunner } from '../games/laser-runner/laserRunner.ts';
import { volleyball } from '../games/volleyball/volleyball.ts';
import type { RealtimeGame } from './game.ts';

const games: Record<RealtimeSlug, RealtimeGame> = {
  arena_3d: arena3d,
  volleyball,
  laser_runner: laserRunner,
  color_floor: colorFloor,
};

/** Every real-time game, by slug. */
export const realtimeGames = new Map<string, RealtimeGame>(Object.entries(games));
