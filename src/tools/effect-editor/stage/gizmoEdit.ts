import { type Camera, Euler, MathUtils, type Object3D, Quaternion, Vector3 } from 'three';
import type { EffectLayer, EffectPose } from '#board-kit/effects/effectDocument.ts';
import { computeFacingQuaternion } from '#board-kit/effects/facing.ts';
import type { LayerTool } from './layerTools.ts';

/** The gizmo cannot grab a smaller layer. */
export const leastScale = 0.001;

const place = new Vector3();
const facing = new Quaternion();
const turn = new Quaternion();
const angles = new Euler();

/** Steps of the gizmo are no exact binary numbers: without rounding, files would get values like 0.15000000000000002. */
const rounded = (value: number) => Number(value.toFixed(6)) + 0;

/** The same angle, at most half a turn from `previous`, so that a layer can be rotated several times. */
export const unwrapAngle = (angle: number, previous: number) =>
  previous + MathUtils.euclideanModulo(angle - previous + 180, 360) - 180;

/** Converts the gizmo's target to values of the layer's pose. */
export function readGizmo(
  tool: LayerTool,
  target: Object3D,
  { facingAxes }: EffectLayer,
  previous: EffectPose,
  isFlat: boolean,
  camera: Camera,
): Partial<EffectPose> {
  if (tool === 'translate') {
    const { x, y, z } = target.position;
    const plane = { x: rounded(x), y: rounded(y) };
    return isFlat ? plane : { ...plane, z: rounded(z) };
  }
  if (tool === 'scale') {
    const { x, y } = target.scale;
    return { scaleX: rounded(Math.max(leastScale, x)), scaleY: rounded(Math.max(leastScale, y)) };
  }
  turn.copy(target.quaternion);
  if (!isFlat) {
    computeFacingQuaternion(facing, camera, target.getWorldPosition(place), facingAxes);
    turn.premultiply(facing.invert());
  }
  angles.setFromQuaternion(turn, 'XYZ');
  const toAngle = (radians: number, before: number) =>
    rounded(unwrapAngle(MathUtils.radToDeg(radians), before));
  const rotation = toAngle(angles.z, previous.rotation);
  if (isFlat) return { rotation };
  return {
    rotationX: toAngle(angles.x, previous.rotationX),
    rotationY: toAngle(angles.y, previous.rotationY),
    rotation,
  };
}
