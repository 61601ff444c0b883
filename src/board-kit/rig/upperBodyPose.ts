import { type Bone, MathUtils, type Object3D, Quaternion, Vector3 } from 'three';
import { createArmIk } from './armIk.ts';
import { asBone } from './gunGrip.ts';
import { applyWorldRotation } from './twoBoneIk.ts';

/** Pose of a seated character over its clip; weights are 0 to 1. */
export interface UpperBodyPoseInput {
  /** Parent of the character, which is moved towards the table. */
  body?: Object3D | null;
  /** The point at which the gun on the table is taken. */
  tableGrip?: Object3D | null;
  /** Height of the table. */
  surfaceY: number;
  /** Rotation of the character towards the table's centre, in radians. */
  yaw: number;
  headWeight: number;
  leftWeight: number;
  rightWeight: number;
  raisedHandsWeight: number;
  reach: number;
  /** Height of the gun above the point where it was taken. */
  lift: number;
  inspectGun: number;
}

const bodyShift = 0.2;
const spineLean = 0.76;
const headLean = MathUtils.degToRad(24);

/**
 * Leans a seated character and poses its arms over its clip. Every frame call `restoreAnimation`, the mixer's update,
 * then `apply`.
 */
export function createUpperBodyPose(
  root: Object3D,
  headNode: Object3D | null | undefined,
  chestNode: Object3D | null | undefined,
  gripNode: Object3D | null | undefined,
) {
  const arms = createArmIk(root);
  const head = asBone(headNode);
  const spine = asBone(asBone(chestNode)?.parent);
  const animated = new Map<Bone, Quaternion>();
  const left = new Vector3();
  const turn = new Quaternion();

  function lean(bone: Bone | null, angle: number) {
    if (!bone) return;
    const kept = animated.get(bone) ?? new Quaternion();
    animated.set(bone, kept.copy(bone.quaternion));
    if (bone.parent && angle !== 0) applyWorldRotation(bone, turn.setFromAxisAngle(left, angle));
  }

  return {
    apply(pose: UpperBodyPoseInput) {
      const outX = -Math.sin(pose.yaw);
      const outZ = -Math.cos(pose.yaw);
      left.set(-outZ, 0, outX);
      const headWeight = MathUtils.smoothstep(pose.headWeight, 0, 1);
      if (pose.body) pose.body.position.z = pose.reach * bodyShift;
      lean(spine, pose.reach * spineLean);
      lean(head, headLean * headWeight);
      const { surfaceY, leftWeight, rightWeight, raisedHandsWeight, reach, lift, inspectGun } = pose;
      arms.apply(surfaceY, outX, outZ, leftWeight, rightWeight, headWeight, raisedHandsWeight);
      if (!pose.tableGrip || !gripNode) return;
      arms.applyGunPose(gripNode, pose.tableGrip, outX, outZ, reach, lift, inspectGun);
    },

    restoreAnimation() {
      arms.restoreAnimation();
      for (const [bone, quaternion] of animated) bone.quaternion.copy(quaternion);
    },
  };
}

export interface GunReach {
  /** Progress of the hand towards the table, 0 to 1. */
  reach: number;
  /** Height of the gun above the table. */
  lift: number;
  /** Weight of the resting pose of the empty hand. */
  emptyHandWeight: number;
}

/** Movement of a hand that takes the gun (progress 0 to 1) or puts it down (1 to 0). */
export function gunReachCurve(progress: number): GunReach {
  const rising = MathUtils.clamp((progress - 0.55) / 0.45, 0, 1);
  return {
    reach: MathUtils.smoothstep(progress, 0, 0.44) * (1 - MathUtils.smoothstep(progress, 0.56, 1)),
    lift: progress >= 1 ? 0 : 0.22 * Math.sin(Math.PI * rising) ** 2,
    emptyHandWeight: 1 - MathUtils.smoothstep(progress, 0.25, 0.7),
  };
}
