/*
 * Turns layers towards the camera and combines that with their own rotation. The facing is worked
 * out in world space as yaw, then pitch, then roll, and finally converted to the space of the
 * layer's parent. The vectors and quaternions below are reused by every call, so a caller must not
 * pass one of them as `out` or `position` unless it is kept apart, as `facing` and `place` are.
 */
import { type Camera, Euler, MathUtils, type Object3D, Quaternion, Vector3 } from 'three';
import type { EffectFacingAxis, EffectPose } from './effectDocument.ts';

const cameraTurn = new Quaternion();
const cameraPlace = new Vector3();
const toCamera = new Vector3();
const cameraUp = new Vector3();
const turn = new Quaternion();
const angles = new Euler();
const forward = new Vector3(0, 0, 1);

/** Shorter vectors have no usable direction. */
const tolerance = 1e-8;

/**
 * Computes the rotation that turns a picture at `place` towards the camera, around the given axes only, and writes it
 * into `out`.
 */
export function computeFacingQuaternion(
  out: Quaternion,
  camera: Camera,
  position: Vector3,
  axes: readonly EffectFacingAxis[],
): Quaternion {
  out.identity();
  if (axes.length === 0) return out;
  camera.getWorldQuaternion(cameraTurn);
  toCamera.copy(camera.getWorldPosition(cameraPlace)).sub(position);
  if ('isOrthographicCamera' in camera || toCamera.lengthSq() < tolerance) {
    toCamera.copy(forward).applyQuaternion(cameraTurn);
  }
  const { x, y, z } = toCamera;
  const turnsAround = axes.includes('y');
  const ground = Math.hypot(x, z);
  const yaw = turnsAround && ground > tolerance ? Math.atan2(x, z) : 0;
  const ahead = turnsAround ? ground : z;
  // A positive turn around X moves +z towards -y, hence the minus: a camera at (0, 3, 4) gives
  // about -36.9 degrees.
  const pitch = axes.includes('x') && Math.hypot(y, ahead) > tolerance ? Math.atan2(-y, ahead) : 0;
  out.setFromEuler(angles.set(pitch, yaw, 0, 'YXZ'));
  if (axes.includes('z')) {
    // Camera up as seen from the already turned picture; its x and y give the roll that is left.
    cameraUp.set(0, 1, 0).applyQuaternion(cameraTurn).applyQuaternion(turn.copy(out).invert());
    if (Math.hypot(cameraUp.x, cameraUp.y) > tolerance) {
      out.multiply(turn.setFromAxisAngle(forward, Math.atan2(-cameraUp.x, cameraUp.y)));
    }
  }
  return out;
}

const place = new Vector3();
const facing = new Quaternion();

/** Applies the pose's rotation after the rotation towards the camera. */
export function applyLayerRotation(
  layer: Object3D,
  { rotationX, rotationY, rotation }: EffectPose,
  isFlat: boolean,
  axes: readonly EffectFacingAxis[],
  camera: Camera,
) {
  const { degToRad } = MathUtils;
  if (isFlat) layer.rotation.set(0, 0, degToRad(rotation), 'XYZ');
  else layer.rotation.set(degToRad(rotationX), degToRad(rotationY), degToRad(rotation), 'XYZ');
  if (isFlat || axes.length === 0) return;
  computeFacingQuaternion(facing, camera, layer.getWorldPosition(place), axes);
  layer.quaternion.premultiply(facing);
  // The quaternion is local, so the parent's rotation is cancelled to leave facing times pose in
  // the world.
  if (layer.parent) layer.quaternion.premultiply(layer.parent.getWorldQuaternion(turn).invert());
}
