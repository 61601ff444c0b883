import { Group, Matrix4, Object3D, Quaternion, Vector3 } from 'three';
import { isBone } from './cloneModel.ts';

/** Position and rotation of the gun in a hand. */
export const gunGripConfig = {
  /** Rotation of the gun relative to the direction of the fingers. */
  quaternion_xyzw: [0.1892762088, 0.6813035423, 0.6813035423, 0.1892762088],
  /** Grip point in the hand, for a hand of the default length. */
  palm: [-0.018, 0.113, -0.019],
  /** Grip point in the gun's model. */
  grip: [-0.077, 0.017, -0.088],
} as const;

/** Distance from the wrist to the finger bone. */
const defaultHandLength = 0.12709;
/** Radians around the vertical axis. */
const tableGunTurn = Math.PI / 5;
/** In the coordinates of the gun's model. */
const muzzle = new Vector3(0.1288, 0.0198, 0.136);

const gunTurn = new Quaternion(...gunGripConfig.quaternion_xyzw).normalize();
const gripPoint = new Vector3(...gunGripConfig.grip);
const up = new Vector3(0, 1, 0);

const isRightFinger = ({ name }: Object3D) =>
  ['r finger', 'r finger01'].includes(name.toLowerCase().replaceAll('_', ' ').trim());

/** The node itself if it is a bone, else its parent bone. */
export const asBone = (node: Object3D | null | undefined) =>
  isBone(node) ? node : isBone(node?.parent) ? node.parent : null;

/** Adds a node for the gun to a hand; `hand` may also be a child of the hand's bone. */
export function attachGunGrip(hand: Object3D): Object3D {
  const bone = asBone(hand) ?? hand;
  const finger = bone.children.find(isRightFinger);
  const toFinger = finger ? finger.position.clone() : new Vector3(0, defaultHandLength, 0);
  if (bone !== hand) toFinger.applyQuaternion(hand.quaternion.clone().invert());
  const length = toFinger.length() || defaultHandLength;

  const grip = new Object3D();
  grip.name = 'gun_grip';
  if (toFinger.lengthSq() > 0) grip.quaternion.setFromUnitVectors(up, toFinger.normalize());
  grip.position
    .set(...gunGripConfig.palm)
    .multiplyScalar(length / defaultHandLength)
    .applyQuaternion(grip.quaternion);
  grip.quaternion.multiply(gunTurn);
  hand.add(grip);
  return grip;
}

const position = new Vector3();
const quaternion = new Quaternion();
const size = new Vector3();
const offset = new Vector3();
const parentInverse = new Matrix4();

/** Moves the gun to the grip; call it every frame while the gun is held. */
export function placeGunInHand(gun: Object3D, grip: Object3D, parent: Object3D, scale: number) {
  if (gun.parent !== parent) parent.add(gun);
  grip.updateWorldMatrix(true, false);
  parent.updateWorldMatrix(true, false);
  grip.matrixWorld.decompose(position, quaternion, size);
  position.sub(offset.copy(gripPoint).multiplyScalar(scale).applyQuaternion(quaternion));
  gun.matrixAutoUpdate = false;
  gun.matrix.compose(position, quaternion, size.setScalar(scale));
  gun.matrix.premultiply(parentInverse.copy(parent.matrixWorld).invert());
  gun.matrixWorldNeedsUpdate = true;
}

/** Places the gun at the parent's origin. */
export function restGunOnTable(gun: Object3D, parent: Object3D, scale: number) {
  if (gun.parent !== parent) parent.add(gun);
  gun.matrixAutoUpdate = true;
  gun.position.set(0, 0, 0);
  gun.rotation.set(0, tableGunTurn, 0);
  gun.scale.setScalar(scale);
}

/** The point at which a hand takes a gun that lies on the table; add it to the gun's parent. */
export function createTableGunGrip(scale: number): Group {
  const grip = new Group();
  grip.rotation.y = tableGunTurn;
  grip.position.copy(gripPoint).multiplyScalar(scale).applyQuaternion(grip.quaternion);
  return grip;
}

export const getMuzzleWorldPosition = (gun: Object3D, target: Vector3): Vector3 =>
  gun.localToWorld(target.copy(muzzle));
