/*
 * Fills viewerState with the bone list and one record per bone. Names and local poses are final
 * here, while the world-space fields hold starting values until captureRestPose overwrites them.
 * Old records must have been cleared before.
 */
import { type Object3D, Quaternion, Vector3 } from 'three';
import { normalizeRigBoneName } from '../skeleton/boneNames.ts';
import { nodeNameOf, parentBoneOf } from '../skeleton/bones.ts';
import { viewerState } from '../state.ts';
import { discoverBones } from './discoverBones.ts';

/** Finds the bones of the new model and remembers their local pose as rest pose. */
export function readBones(root: Object3D) {
  const { boneInfo } = viewerState;
  const bones = discoverBones(root);
  // Lets parentBoneOf tell bones from other nodes.
  const known = new Set(bones);
  for (const [index, bone] of bones.entries()) {
    // The index is the bone's position in viewerState.bones.
    boneInfo.set(bone, {
      index,
      rest: bone.quaternion.clone(),
      restPos: bone.position.clone(),
      restScale: bone.scale.clone(),
      norm: normalizeRigBoneName(nodeNameOf(bone)),
      parentBone: parentBoneOf(bone, known),
      restWorldQ: new Quaternion(),
      restWorldPos: new Vector3(),
      parentWorldQ: new Quaternion(),
      parentInvRest: bone.matrixWorld.clone(),
      aboveHips: false,
      vcount: 0,
      wsum: 0,
    });
  }
  viewerState.bones = bones;
}
