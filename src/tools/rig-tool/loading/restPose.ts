/*
 * Measures a model at rest and aligns game characters with the game rig. captureRestPose stores
 * the world pose of the bones, and computeBodyFrame derives the body axes, hips and arm angles
 * from it, so it must run second. alignToGameRig works on live world matrices instead and comes
 * before both, since turning the model makes stored rest places outdated.
 */
import { type Object3D, Quaternion, Vector3 } from 'three';
import { removeNumberedOverlay } from '../display/fittedOverlay.ts';
import { retargetBoneName } from '../skeleton/boneNames.ts';
import { findBoneByRole, nodeNameOf, restPlaceOf } from '../skeleton/bones.ts';
import { type BodyFrame, type BoneNode, viewerState } from '../state.ts';
import { discoverBones } from './discoverBones.ts';

const up = new Vector3(0, 1, 0);
const down = new Vector3(0, -1, 0);
/** Arms closer to vertical than this, in radians, need no correction. */
const armDeadZone = 0.2;

/** Remembers the world pose of all bones as their rest pose. */
export function captureRestPose() {
  const { model, bones, boneInfo } = viewerState;
  removeNumberedOverlay();
  model?.updateWorldMatrix(true, true);
  for (const bone of bones) {
    const info = boneInfo.get(bone)!;
    bone.matrixWorld.decompose(info.restWorldPos, info.restWorldQ, new Vector3());
    // Bones without a parent keep these identity values.
    info.parentWorldQ.identity();
    info.parentInvRest.identity();
    if (!bone.parent) continue;
    bone.parent.matrixWorld.decompose(new Vector3(), info.parentWorldQ, new Vector3());
    // Inverting the parent's world matrix gives the step from world space into the parent's space
    // at rest.
    info.parentInvRest.copy(bone.parent.matrixWorld).invert();
  }
}

/** Rest place of the first of these parts that the side has. */
function placeOfPart(side: 'l' | 'r', ...parts: string[]): Vector3 | null {
  // The order of the parts is the order of preference.
  for (const part of parts) {
    const bone = findBoneByRole(`${side} ${part}`);
    if (bone) return restPlaceOf(bone);
  }
  return null;
}

/**
 * Takes the pelvis by role, else the first parentless bone that has child bones, else the first
 * bone. At least one bone is required.
 */
function findHips(): BoneNode {
  const { bones, boneInfo } = viewerState;
  const parents = new Set([...boneInfo.values()].map(({ parentBone }) => parentBone));
  const top = bones.find((bone) => !boneInfo.get(bone)!.parentBone && parents.has(bone));
  return findBoneByRole('pelvis') ?? top ?? bones[0]!;
}

/**
 * Signed angle between the arm and straight down, seen along the forward axis and reduced by the
 * dead zone. With forward along +z, a left arm stretched out along +x gives -1.571, which becomes
 * -1.371; the right arm gives +1.371. An angle of 0.1 becomes 0.
 */
function armDropOf(side: 'l' | 'r', forward: Vector3): number {
  const upper = placeOfPart(side, 'upperarm');
  const lower = placeOfPart(side, 'forearm', 'hand');
  if (!upper || !lower) return 0;
  const arm = lower.clone().sub(upper).projectOnPlane(forward);
  // An arm that points straight forward or backward leaves no direction in this plane.
  if (arm.lengthSq() < 1e-10) return 0;
  arm.normalize();
  const angle = Math.atan2(arm.clone().cross(down).dot(forward), arm.dot(down));
  return Math.abs(angle) > armDeadZone ? angle - Math.sign(angle) * armDeadZone : 0;
}

/** Finds the axes of the body from its rest pose; null without bones. */
export function computeBodyFrame(): BodyFrame | null {
  const { bones, boneInfo, modelHeight: height } = viewerState;
  if (bones.length === 0) return null;
  const left = placeOfPart('l', 'thigh', 'upperarm', 'clavicle');
  const rightSide = placeOfPart('r', 'thigh', 'upperarm', 'clavicle');
  // Height is removed so that the axis stays horizontal even if one side sits higher.
  const right = left && rightSide ? rightSide.clone().sub(left).setY(0) : new Vector3();
  // Without two usable sides, right is taken as -x, which makes forward +z.
  if (right.lengthSq() < 1e-10) right.set(-1, 0, 0);
  right.normalize();
  const fwd = up.clone().cross(right).normalize();

  const hips = findHips();
  // Cleared first, because the frame can be computed again for the same bones.
  for (const info of boneInfo.values()) info.aboveHips = false;
  // Marks the ancestors of the hips, not the hips themselves.
  for (let above = boneInfo.get(hips)!.parentBone; above; above = boneInfo.get(above)!.parentBone) {
    boneInfo.get(above)!.aboveHips = true;
  }
  // If either place is missing, the thigh length is estimated from the height: 1.8 gives 0.432.
  const thigh = placeOfPart('l', 'thigh');
  const calf = placeOfPart('l', 'calf');
  return {
    up: up.clone(),
    right,
    fwd,
    hips,
    height,
    thighLen: thigh && calf ? thigh.distanceTo(calf) : 0.24 * height,
    hipsHeight: restPlaceOf(hips).y,
    armDrop: { 1: armDropOf('l', fwd), [-1]: armDropOf('r', fwd) } as Record<1 | -1, number>,
  };
}

/** Angle around the vertical axis of the line from the left to the right thigh; null without thighs. */
function facingOf(root: Object3D): number | null {
  root.updateWorldMatrix(true, true);
  const bones = discoverBones(root);
  const placeOf = (name: string) => {
    const bone = bones.find((candidate) => retargetBoneName(nodeNameOf(candidate)) === name);
    return bone && new Vector3().setFromMatrixPosition(bone.matrixWorld);
  };
  const left = placeOf('l thigh');
  const right = placeOf('r thigh');
  // With the left thigh at x 0.1 and the right at x -0.1, both at the same depth, the result is
  // -π/2.
  return left && right ? Math.atan2(right.x - left.x, right.z - left.z) : null;
}

/** Turns a game character to where the game's default character faces. */
export function alignToGameRig(model: Object3D) {
  const { gameRig, sourceTransform } = viewerState;
  if (!gameRig) return;
  // Starting from the file's rotation keeps repeated calls from adding up their turns.
  if (sourceTransform) model.quaternion.copy(sourceTransform.quaternion);
  const wanted = facingOf(gameRig);
  const facing = facingOf(model);
  if (wanted === null || facing === null) return;
  // Premultiplying turns the model around the vertical axis outside its own rotation. With wanted
  // -π/2 and facing 0, it turns by -π/2.
  model.quaternion.premultiply(new Quaternion().setFromAxisAngle(up, wanted - facing));
}
