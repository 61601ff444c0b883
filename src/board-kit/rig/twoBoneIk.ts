import { type Object3D, Quaternion, Vector3 } from 'three';

const rotation = new Quaternion();
const parentQuaternion = new Quaternion();

/** Rotates a bone so that one world direction is turned to the other. Both are unit vectors. */
function turnBone(bone: Object3D, from: Vector3, to: Vector3) {
  rotation.setFromUnitVectors(from, to);
  applyWorldRotation(bone, rotation);
}

/** Rotates a bone by a rotation in world space. */
export function applyWorldRotation(bone: Object3D, turn: Quaternion) {
  if (bone.parent) {
    bone.parent.getWorldQuaternion(parentQuaternion);
    bone.quaternion.premultiply(parentQuaternion).premultiply(turn).premultiply(parentQuaternion.invert());
  } else {
    bone.quaternion.premultiply(turn);
  }
}

/** Rotates a bone towards a world orientation; with a weight below 1 only partly. */
export function turnTo(bone: Object3D, goal: Quaternion, weight: number) {
  if (bone.parent) rotation.copy(bone.parent.getWorldQuaternion(parentQuaternion).invert()).multiply(goal);
  else rotation.copy(goal);
  bone.quaternion.slerp(rotation, weight);
}

/** Bones of a limb and the world positions of its joints. */
export interface Limb {
  upper: Object3D;
  forearm: Object3D;
  hand: Object3D;
}

const shoulder = new Vector3();
const elbow = new Vector3();
const wrist = new Vector3();
const reachDirection = new Vector3();
const elbowDirection = new Vector3();
const goal = new Vector3();
const direction = new Vector3();
const before = new Quaternion();

/** Maximum extension of an arm as a fraction of its length: a straight arm would jump when it bends again. */
const fullestStretch = 0.995;

/**
 * Bends an arm so that its wrist reaches the target, with the elbow towards the hint. The target may be out of reach.
 * Does not change the vectors.
 */
export function solveTwoBone({ upper, forearm, hand }: Limb, target: Vector3, hint: Vector3, weight: number) {
  upper.getWorldPosition(shoulder);
  forearm.getWorldPosition(elbow);
  hand.getWorldPosition(wrist);
  const upperLength = shoulder.distanceTo(elbow);
  const forearmLength = elbow.distanceTo(wrist);

  reachDirection.copy(target).sub(shoulder);
  const nearest = Math.abs(upperLength - forearmLength) + 0.001;
  const farthest = (upperLength + forearmLength) * fullestStretch;
  const reach = Math.max(nearest, Math.min(reachDirection.length(), farthest));
  reachDirection.normalize();
  elbowDirection.copy(hint).addScaledVector(reachDirection, -hint.dot(reachDirection)).normalize();

  const along = (upperLength ** 2 - forearmLength ** 2 + reach ** 2) / (2 * reach);
  const aside = Math.sqrt(Math.max(0, upperLength ** 2 - along ** 2));
  goal.copy(reachDirection).multiplyScalar(along).addScaledVector(elbowDirection, aside).normalize();
  before.copy(upper.quaternion);
  turnBone(upper, direction.copy(elbow).sub(shoulder).normalize(), goal);
  upper.quaternion.slerp(before, 1 - weight);

  forearm.getWorldPosition(elbow);
  hand.getWorldPosition(wrist);
  goal.copy(shoulder).addScaledVector(reachDirection, reach).sub(elbow).normalize();
  before.copy(forearm.quaternion);
  turnBone(forearm, direction.copy(wrist).sub(elbow).normalize(), goal);
  forearm.quaternion.slerp(before, 1 - weight);
}
