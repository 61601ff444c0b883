/*
 * Settings that the shared arena board reads for this game; the slug is the one by which the board
 * filters snapshots.
 */
import { type ArenaGame, seatColorOf } from '#board-kit/realtime/arena/arenaGame.ts';
import { arenaSpawnPose } from '#rules/sharedCharacter.ts';

export const arena: ArenaGame = {
  slug: 'arena_3d',
  spawn: arenaSpawnPose,
  sendsPose: true,
  canJump: false,
  hasFootsteps: true,
  camera: { distance: 5.2, pitch: 0.36, pitchRange: [0.16, 0.73], lookAhead: 0 },
  background: 'bg-linear-to-b from-[#b9cfc7] to-[#5d7a72]',
  labelHeight: 2.12,
  colorOf: seatColorOf,
};
