/*
 * Describes volleyball to the shared arena code: spawn, camera, colors, pace and what is attached
 * to a character. The latest snapshot in the playback buffer decides the pace, while the pose
 * passed to update drives both the hull and the arms.
 */
import type { ArenaGame } from '#board-kit/realtime/arena/arenaGame.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import { groundTolerance, sideOfPlace, volleyballSpawnPose } from '#rules/volleyball/court.ts';
import { awardPace } from '#rules/volleyball/running.ts';
import { createBodyHull } from './bodyHull.ts';
import { JumpArmPose } from './jumpArmPose.ts';

/** Red and blue. */
export const teamColors = ['#f45555', '#38bdf8'] as const;

/** By side, for marks on the sand that must stand out from the court's lines. */
export const markColors = ['#cf3434', '#1484c9'] as const;

/**
 * False before the first snapshot. The comparison with null matters, because side 0 is a valid
 * scorer.
 */
export const isShowingPoint = (playback: SnapshotBuffer) => {
  const snapshot = playback.latestSnapshot();
  return snapshot?.gameSlug === 'volleyball' && snapshot.data.scoringSide !== null;
};

export const volleyballGame: ArenaGame = {
  slug: 'volleyball',
  spawn: volleyballSpawnPose,
  sendsPose: false,
  canJump: true,
  hasFootsteps: false,
  camera: { distance: 7, pitch: 0.45, pitchRange: [0.16, 0.73], lookAhead: 2.5 },
  background: 'bg-linear-to-b from-[#8fd3f2] to-[#f2dfb4]',
  labelHeight: 2.88,
  colorOf: (_, place) => teamColors[sideOfPlace(place)],
  paceOf: (playback) => (isShowingPoint(playback) ? awardPace : 1),
  addTo(character, color) {
    const arms = new JumpArmPose(character);
    const { follow, hull, release } = createBodyHull(color);
    return {
      part: hull,
      restore: () => arms.restore(),
      update(pose, rotation, seconds) {
        follow(pose.y);
        // The arms go by height alone: up to groundTolerance the character still counts as
        // standing.
        arms.update(rotation, pose.y > groundTolerance, seconds);
      },
      release,
    };
  },
};
