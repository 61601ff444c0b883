/*
 * Bends the arms of an animated figure so that its hands rest on a table, rise beside the
 * shoulders or handle a gun. The arms are found once by bone names; afterwards each call computes
 * a wrist target, an elbow direction and a hand rotation in world space and leaves the bending to
 * the two-bone solver. In each frame the order is `restoreAnimation`, the mixer's update, `apply`,
 * then `applyGunPose`. Only `apply` saves the animated rotations, so the gun pose relies on it
 * having run before.
 */
import { type Bone, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { isBone, listBones } from './cloneModel.ts';
import { measureHandRestHeight } from './handRest.ts';
import { type Limb, solveTwoBone, turnTo } from './twoBoneIk.ts';

interface Joint {
  bone: Bone;
  /** The animation's rotation, before the pose was applied. */
  animated: Quaternion;
}

interface Arm extends Limb {
  hand: Bone;
  finger: Bone;
  /** 1: left, -1: right. */
  side: 1 | -1;
  /** Height of the wrist above the table when the hand lies on it; null until it is measured. */
  wristHeight: number | null;
  /** Inverse of the rotation of the palm's axes in the hand bone's coordinates; null when the other arm is missing. */
  palmBasisInverse: Quaternion | null;
  joints: Joint[];
}

export interface ArmIk {
  /** Places the hands on a surface or raises them. "out" is the direction from the table to the seat. */
  apply(
    surfaceY: number,
    outX: number,
    outZ: number,
    leftWeight: number,
    rightWeight: number,
    headWeight: number,
    raisedWeight: number,
  ): void;
  /** Moves the right hand to the gun on the table, lifts it, and brings it up to the eyes. */
  applyGunPose(
    grip: Object3D,
    tableGrip: Object3D,
    outX: number,
    outZ: number,
    reach: number,
    lift: number,
    inspect: number,
    gripWeight?: number,
  ): void;
  /** Call it before the mixer's update: otherwise the pose would accumulate. */
  restoreAnimation(): void;
}

/** Distance from the table's centre. */
const handDistance = 0.9;
/**
 * Sideways distance of each hand from the middle of the seat.
 */
const handSpacing = 0.23;
const defaultWristHeight = 0.04;
/** Gap between a resting hand and the table. */
const restGap = 0.003;

const leftHandName = /(^|_)l_hand$/;
const rightHandName = /(^|_)(r_hand|hand_right)$/;

/**
 * Needs two bones above the hand and a finger bone directly below it; otherwise the hand is left
 * to the animation. Names are compared in lower case, so `_L_Hand` counts as a left hand.
 */
function findArm(hand: Bone): Arm | null {
  const name = hand.name.toLowerCase();
  const side = leftHandName.test(name) ? 1 : rightHandName.test(name) ? -1 : null;
  const forearm = hand.parent;
  const upper = forearm?.parent;
  const finger = hand.children.filter(isBone).find((child) => /_finger$/i.test(child.name));
  if (!side || !isBone(forearm) || !isBone(upper) || !finger) return null;
  const joints = [upper, forearm, hand].map((bone) => ({ bone, animated: bone.quaternion.clone() }));
  return { upper, forearm, hand, finger, side, wristHeight: null, palmBasisInverse: null, joints };
}

const worldPosition = (node: Object3D) => node.getWorldPosition(new Vector3());

/**
 * Stores how each palm lies in its hand bone, from the pose at creation. The arms must not point
 * straight along the shoulder line then, because the cross product below would have no direction.
 */
function measurePalms(left: Arm, right: Arm) {
  const toRight = worldPosition(right.upper).sub(worldPosition(left.upper)).normalize();
  for (const arm of [left, right]) {
    const toHand = arm.hand.getWorldQuaternion(new Quaternion()).invert();
    const fingers = worldPosition(arm.finger)
      .sub(worldPosition(arm.hand))
      .normalize()
      .applyQuaternion(toHand);
    // Points from this arm towards the other one, for both sides, hence the factor `side`.
    const across = toRight.clone().multiplyScalar(arm.side).applyQuaternion(toHand);
    const normal = fingers.clone().cross(across).normalize();
    // The third axis is `across` made perpendicular to the fingers, so the three form a pure
    // rotation.
    const basis = new Matrix4().makeBasis(normal, fingers, normal.clone().cross(fingers));
    arm.palmBasisInverse = new Quaternion().setFromRotationMatrix(basis).invert();
  }
}

const up = new Vector3(0, 1, 0);

/** Poses a character's arms over its current animation by inverse kinematics. */
export function createArmIk(root: Object3D): ArmIk {
  root.updateWorldMatrix(true, true);
  const arms = listBones(root).flatMap((bone) => findArm(bone) ?? []);
  const leftArm = arms.find(({ side }) => side === 1);
  const rightArm = arms.find(({ side }) => side === -1);
  if (leftArm && rightArm) measurePalms(leftArm, rightArm);

  // Scratch objects shared by all calls, which saves allocations in each frame. A value is valid
  // only until the next step that writes to the same object.
  const out = new Vector3();
  const inward = new Vector3();
  const left = new Vector3();
  const target = new Vector3();
  const raisedTarget = new Vector3();
  const hint = new Vector3();
  const raisedHint = new Vector3();
  const fingers = new Vector3();
  const point = new Vector3();
  const offset = new Vector3();
  const handGoal = new Quaternion();
  const raisedGoal = new Quaternion();
  const turn = new Quaternion();
  const relative = new Quaternion();
  const basis = new Matrix4();

  // Expects a unit vector. For a seat at (0, 1) the figure looks along -z and its left is (-1, 0,
  // 0).
  function face(outX: number, outZ: number) {
    out.set(outX, 0, outZ);
    inward.copy(out).negate();
    left.set(-outZ, 0, outX);
  }

  function poseArm(arm: Arm, surfaceY: number, weight: number, spacing: number, raisedWeight: number) {
    const { hand, side, palmBasisInverse } = arm;
    const raised = palmBasisInverse ? raisedWeight : 0;
    // The hand's rotation and finger direction are read before the arm is bent, so that both
    // belong to the same animated pose.
    hand.getWorldQuaternion(handGoal);
    arm.finger.getWorldPosition(fingers).sub(hand.getWorldPosition(point)).normalize();

    // The table's centre is the world's origin. With the seat at (0, 1) and a spacing of 0.23 the
    // left wrist goes to x = -0.23, z = 0.9.
    target
      .copy(out)
      .multiplyScalar(handDistance)
      .addScaledVector(left, spacing * side);
    target.y = surfaceY + (arm.wristHeight ?? defaultWristHeight);
    hint.copy(out).addScaledVector(left, side);
    hint.y = -0.45;
    // Raised hands are placed relative to the shoulder: a little towards the table, outwards and
    // down. Fractions blend between the two poses.
    if (raised > 0) {
      arm.upper
        .getWorldPosition(raisedTarget)
        .addScaledVector(out, -0.21)
        .addScaledVector(left, 0.11 * side);
      raisedTarget.y -= 0.035;
      target.lerp(raisedTarget, raised);
      raisedHint
        .copy(left)
        .multiplyScalar(0.35 * side)
        .setY(-1);
      hint.lerp(raisedHint, raised);
    }
    solveTwoBone(arm, target, hint, weight);

    // Turns the fingers towards the table's centre, keeping the rest of the animated rotation.
    handGoal.premultiply(turn.setFromUnitVectors(fingers, inward));
    // Fully raised, the fingers point up and the third palm axis points to the table.
    if (raised > 0 && palmBasisInverse) {
      basis.makeBasis(point.copy(up).cross(inward), up, inward);
      handGoal.slerp(raisedGoal.setFromRotationMatrix(basis).multiply(palmBasisInverse), raised);
    }
    // Comes after the solver, as bending the upper arm and forearm also turns the hand.
    turnTo(hand, handGoal, weight);
    // Measures once, and only when the hand lies fully in place; a partial weight would give a
    // wrong height. If the lowest point is 0.02 below the surface, the wrist height becomes 0.04 +
    // 0.02 + 0.003 = 0.063 from the next call on.
    if (arm.wristHeight === null && weight >= 1 && raised === 0) {
      const lowest = measureHandRestHeight(root, hand, point);
      const sunk = Number.isFinite(lowest) ? surfaceY - lowest + restGap : 0;
      arm.wristHeight = defaultWristHeight + sunk;
    }
  }

  return {
    apply(surfaceY, outX, outZ, leftWeight, rightWeight, headWeight, raisedWeight) {
      face(outX, outZ);
      const spacing = handSpacing - 0.065 * headWeight;
      for (const arm of arms) {
        // Saved even at weight 0, since `restoreAnimation` writes back the joints of all arms.
        for (const { bone, animated } of arm.joints) animated.copy(bone.quaternion);
        const weight = arm.side === 1 ? leftWeight : rightWeight;
        if (weight > 0) poseArm(arm, surfaceY, weight, spacing, raisedWeight);
      }
    },

    applyGunPose(grip, tableGrip, outX, outZ, reach, lift, inspect, gripWeight = reach) {
      if (!rightArm || (reach <= 0 && lift <= 0 && inspect <= 0)) return;
      face(outX, outZ);
      const { hand, upper, forearm } = rightArm;
      hand.getWorldQuaternion(handGoal);
      hand.getWorldPosition(point);
      grip.getWorldPosition(target);
      const gripGoal = grip.getWorldQuaternion(raisedGoal);
      // Records how the grip sits in the hand: its offset in the hand's coordinates, and the
      // hand's rotation relative to the grip. The goals below are set for the grip and converted
      // back to the wrist with these two.
      turn.copy(handGoal).invert();
      offset.copy(target).sub(point).applyQuaternion(turn);
      relative.copy(turn).multiply(gripGoal).invert();

      // At reach 0 the grip stays where the animation has it, at 1 it meets the grip on the table.
      // `gripWeight` lets the rotation follow at another pace.
      if (reach > 0) {
        target.lerp(tableGrip.getWorldPosition(raisedTarget), reach);
        gripGoal.slerp(tableGrip.getWorldQuaternion(turn), gripWeight);
      }
      target.y += lift;
      if (inspect > 0) {
        target.addScaledVector(out, 0.07 * inspect);
        target.y += 0.13 * inspect;
        gripGoal.premultiply(turn.setFromAxisAngle(left, -0.52 * inspect));
      }
      handGoal.copy(gripGoal).multiply(relative);
      // The offset must be turned by the final hand rotation, so this follows the line above.
      target.sub(offset.applyQuaternion(handGoal));

      // Starts from the present elbow direction, so that the elbow does not jump at reach 0, and
      // swings to the figure's right as the reach grows.
      hint.copy(forearm.getWorldPosition(hint)).sub(upper.getWorldPosition(point)).normalize();
      raisedHint.copy(out).multiplyScalar(0.15).sub(left).setY(0.12);
      hint.lerp(raisedHint, reach);
      solveTwoBone(rightArm, target, hint, 1);
      turnTo(hand, handGoal, 1);
    },

    restoreAnimation() {
      // Before the first `apply` this puts back the rotations found at creation.
      for (const { joints } of arms) for (const { bone, animated } of joints) bone.quaternion.copy(animated);
    },
  };
}
