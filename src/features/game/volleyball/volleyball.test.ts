/*
 * Checks two parts of the volleyball view without drawing anything. The first test takes a small
 * skeleton through the frames of a jump and measures the hands against the shoulders. The second
 * feeds hand-made server snapshots into a playback buffer and compares the landing point read from
 * it with the throw's own formula.
 */
import { Bone, Object3D, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import type { CharacterSnapshot } from '#rules/records/realtime.ts';
import { readLanding } from './ballCourse.ts';
import { JumpArmPose } from './jumpArmPose.ts';

/** An arm that hangs down: shoulder, elbow and hand. */
function createArm(names: [string, string, string]) {
  const bones = names.map((name) => {
    const bone = new Bone();
    bone.name = name;
    bone.position.set(0, -0.3, 0);
    return bone;
  });
  // add returns the object it is called on, so the hand ends up under the elbow and the elbow
  // under the shoulder.
  bones[0]?.add(bones[1]!.add(bones[2]!));
  return bones;
}

test('both arms rise in the air, also those of a skin, and the animation gets its pose back', () => {
  const character = new Object3D();
  const left = createArm(['_L_UpperArm', '_L_ForeArm', '_L_Hand']);
  const right = createArm(['_R_UpperArm', '_R_ForeArm', 'skin_hand_right']);
  character.add(left[0]!, right[0]!);
  const turned = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), 2);
  character.quaternion.copy(turned);
  const handHeights = () => {
    character.updateMatrixWorld(true);
    return [left, right].map(([shoulder, , hand]) => {
      const at = shoulder!.getWorldPosition(new Vector3());
      return hand!.getWorldPosition(new Vector3()).sub(at).y;
    });
  };

  const arms = new JumpArmPose(character);
  for (let frame = 0; frame < 30; frame += 1) {
    arms.restore();
    arms.update(turned, true, 0.016);
  }
  for (const height of handHeights()) expect(height).toBeGreaterThan(0.4);
  arms.restore();
  // Elbow and hand each hang 0.3 below their parent, hence -0.6; an arm stretched straight up
  // would give 0.6.
  for (const height of handHeights()) expect(height).toBeCloseTo(-0.6);
});

test('the landing point is known from two snapshots, but not while a point is shown', () => {
  const snapshot = (tick: number, scoringSide: 0 | null): CharacterSnapshot => {
    const seconds = tick / 40;
    // Thrown at 4 units a second to the right and 6 up, with the ball's own gravity of 6.
    const ball = { x: -4 + 4 * seconds, y: 0.36 + 6 * seconds - 3 * seconds ** 2, z: 1 };
    const data = { players: [], inputLagsMs: [], ball, scoringSide, sounds: [], endsAt: 0 };
    return {
      gameSlug: 'volleyball',
      roomId: 'room',
      matchId: 'match',
      tick,
      serverTime: 1000 + tick * 25,
      data: { ...data, points: [0, 0] },
    };
  };
  const playback = new SnapshotBuffer();
  playback.push(snapshot(10, null), 0);
  expect(readLanding(playback)).toBeNull();
  playback.push(snapshot(12, null), 50);
  // The ball is back at its starting height of 0.36 after 2 seconds, at x = -4 + 4 * 2 = 4. Tick
  // 12 is 0.3 seconds into the throw, which leaves 1.7.
  expect(readLanding(playback)).toEqual({
    x: expect.closeTo(4),
    z: expect.closeTo(1),
    seconds: expect.closeTo(1.7),
  });
  // Side 0 has scored: a falsy value that must still count as a point.
  playback.push(snapshot(14, 0), 100);
  expect(readLanding(playback)).toBeNull();
});
