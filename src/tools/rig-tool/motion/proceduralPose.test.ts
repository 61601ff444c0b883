/*
 * Checks the procedural poses on whole skeletons by measuring where bones end up, not which angles
 * were set. A test first calls stand, which loads a character into the shared viewerState and
 * records its rest pose. It then calls pose and reads the result through placeOf and along.
 * Distances are divided by the model height, so one set of limits fits characters of different
 * sizes.
 */
import { Vector3 } from 'three';
import { afterEach, describe, expect, test } from 'vitest';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { readBones } from '../loading/readBones.ts';
import { captureRestPose, computeBodyFrame } from '../loading/restPose.ts';
import { buildSampleCharacter } from '../loading/sampleCharacter.ts';
import { findBoneByRole } from '../skeleton/bones.ts';
import { type AnimationMode, viewerState } from '../state.ts';
import { animationModes } from './animationModes.ts';
import { applyBodyPose, buildProceduralPose } from './proceduralPose.ts';

/**
 * The height is taken as 1.1 times that of the head bone: a head at 1.6 gives 1.76.
 */
async function stand(name: string) {
  const { scene } = name === 'sample' ? buildSampleCharacter() : await readCharacter(name);
  viewerState.model = scene;
  readBones(scene);
  captureRestPose();
  viewerState.modelHeight = placeOf('head').y * 1.1;
  viewerState.body = computeBodyFrame();
}

afterEach(() => {
  viewerState.boneInfo.clear();
  viewerState.model = null;
});

function placeOf(role: string): Vector3 {
  return findBoneByRole(role)!.getWorldPosition(new Vector3());
}

/**
 * With the default weight each call sets the bones outright, so the samples of a cycle do not
 * build on one another.
 */
function pose(mode: AnimationMode, time: number, weight = 1) {
  applyBodyPose(buildProceduralPose(mode, time, 1), weight);
  viewerState.model!.updateMatrixWorld(true);
}

/** Distance along one of the body's axes, in heights of the body. */
const along = (axis: 'up' | 'fwd', from: string, to: string) =>
  placeOf(to).sub(placeOf(from)).dot(viewerState.body![axis]) / viewerState.modelHeight;

describe.each(['sample', 'player', 'fireman', 'hmost'])('%s', (name) => {
  test.each(['walk', 'run'] as const)('steps with both feet in a %s', async (mode) => {
    await stand(name);
    const ground = Math.min(placeOf('l foot').y, placeOf('r foot').y);
    const ahead: number[] = [];
    // The samples divide one period evenly and leave out its end, which repeats the start. At step
    // 4 of a walk the left thigh is furthest forward, at step 12 the right one.
    for (let step = 0; step < 16; step += 1) {
      pose(mode, (step / 16) * animationModes[mode].period);
      ahead.push(along('fwd', 'r foot', 'l foot'));
      const lowest = Math.min(placeOf('l foot').y, placeOf('r foot').y);
      expect(Math.abs(lowest - ground) / viewerState.modelHeight).toBeLessThan(0.1);
      expect(along('up', 'l upperarm', 'l forearm')).toBeLessThan(0);
    }
    // Both signs must occur: the left foot leads by a tenth of the height at one moment and trails
    // by as much at another.
    expect(Math.max(...ahead)).toBeGreaterThan(0.1);
    expect(Math.min(...ahead)).toBeLessThan(-0.1);
  });

  test('sits upright with its feet on the ground, and lies on its back', async () => {
    await stand(name);
    const ground = placeOf('l foot').y;
    pose('sit', 0);
    expect(Math.abs(placeOf('l foot').y - ground) / viewerState.modelHeight).toBeLessThan(0.05);
    // A seated thigh points forwards and stays nearly level.
    expect(along('fwd', 'l thigh', 'l calf')).toBeGreaterThan(0.08);
    expect(Math.abs(along('up', 'l thigh', 'l calf'))).toBeLessThan(0.05);
    expect(along('up', 'neck', 'head')).toBeGreaterThan(0);

    pose('lie', 0);
    expect(Math.abs(along('up', 'l foot', 'head'))).toBeLessThan(0.1);
    // The head lies behind the feet only if the body tipped backwards; face down, the sign would
    // be positive.
    expect(along('fwd', 'l foot', 'head')).toBeLessThan(-0.5);
  });
});

test('a motion takes over from the pose before it', async () => {
  await stand('sample');
  const thigh = findBoneByRole('l thigh')!;
  const before = thigh.quaternion.clone();
  pose('sit', 0);
  const whole = before.angleTo(thigh.quaternion);
  // The second call must start from the same pose as the first. Slerp covers the angle in
  // proportion to the weight, so a whole turn of 1.5 radians gives 0.375.
  thigh.quaternion.copy(before);
  pose('sit', 0, 0.25);
  expect(before.angleTo(thigh.quaternion) / whole).toBeCloseTo(0.25);
});
