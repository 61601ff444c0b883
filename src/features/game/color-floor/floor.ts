/*
 * Settings that the shared arena board reads for this game: characters send their pose and make
 * footsteps, but cannot jump.
 */
import { type ArenaGame, seatColorOf } from '#board-kit/realtime/arena/arenaGame.ts';
import { colorFloorSpawnPose } from '#rules/sharedCharacter.ts';

export const floor: ArenaGame = {
  slug: 'color_floor',
  spawn: colorFloorSpawnPose,
  sendsPose: true,
  canJump: false,
  hasFootsteps: true,
  camera: { distance: 4, pitch: 0.68, pitchRange: [0.5, 1], lookAhead: 0 },
  background: 'bg-linear-to-b from-[#0a1024] to-[#241a4a]',
  labelHeight: 2.12,
  colorOf: seatColorOf,
};
