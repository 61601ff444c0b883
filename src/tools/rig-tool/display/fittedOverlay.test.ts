/*
 * Fits the numbered mesh to characters of different build, then turns one bone after another and
 * compares the joints of both skeletons in world space. This covers the fit in the rest pose and
 * the pose driver together.
 */
import { type Object3D, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { mapBonesByName } from '#board-kit/rig/retargetDriver.ts';
import { discoverBones } from '../loading/discoverBones.ts';
import { buildSampleCharacter } from '../loading/sampleCharacter.ts';
import { retargetBoneName } from '../skeleton/boneNames.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { createNumberedOverlay } from './fittedOverlay.ts';
import { restPoseMap } from './restPoseMap.ts';

/**
 * Maps the shared bone names to the bones, so that joints of differently named skeletons can be
 * compared.
 */
const bonesOf = (root: Object3D) =>
  mapBonesByName(discoverBones(root), (bone) => retargetBoneName(nodeNameOf(bone)));

/**
 * Twelve names of a side and a part, such as `l upperarm`.
 */
const limbs = ['l', 'r'].flatMap((side) =>
  ['upperarm', 'forearm', 'hand', 'thigh', 'calf', 'foot'].map((part) => `${side} ${part}`),
);

// The sample has other proportions, stands with its arms out, and here it is larger and faces another way.
test.each(['sample', 'fireman', 'player'])(
  'the joints of the numbered mesh stay on those of %s',
  async (name) => {
    const [overlay, { scene }] = await Promise.all([
      readCharacter('aqua_wave_uv'),
      name === 'sample' ? buildSampleCharacter() : readCharacter(name),
    ]);
    scene.rotation.y = 1;
    scene.scale.setScalar(1.7);
    const bones = bonesOf(scene);
    // The rest pose is taken after the scene is turned and scaled, since it holds world positions,
    // and before any bone is turned.
    const rests = restPoseMap(scene, [...bones.values()]);
    const { root, applyPose } = createNumberedOverlay(overlay.scene, scene, discoverBones(scene), rests);
    const copies = bonesOf(root);
    const turn = new Quaternion().setFromAxisAngle(new Vector3(1, 2, 3).normalize(), 0.7);
    for (const part of ['pelvis', ...limbs]) {
      // The turns add up: each later part is turned on a skeleton that is already bent by the
      // earlier ones.
      bones.get(part)!.quaternion.multiply(turn);
      // Setting a quaternion does not change the world matrices, so they are renewed before the
      // overlay takes over the pose.
      scene.updateMatrixWorld(true);
      applyPose();
      root.updateMatrixWorld(true);
      for (const joint of ['pelvis', 'head', ...limbs]) {
        const place = bones.get(joint)!.getWorldPosition(new Vector3());
        const copy = copies.get(joint)!.getWorldPosition(new Vector3());
        expect(copy.distanceTo(place), `${joint} after a turn of ${part}`).toBeLessThan(1e-4);
      }
    }
  },
);
