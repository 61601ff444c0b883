/*
 * Checks the angle handling of the gizmo reader. Angles must continue from the previous value
 * instead of wrapping, and a spatial layer's own rotation must be recovered although its object
 * also carries the turn toward the camera.
 */
import { Group, MathUtils, PerspectiveCamera, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { type EffectLayer, effectPoseDefaults } from '#board-kit/effects/effectDocument.ts';
import { applyLayerRotation } from '#board-kit/effects/facing.ts';
import { readGizmo, unwrapAngle } from './gizmoEdit.ts';

// The columns are angle, previous and result. In the first row -170 - 170 + 180 = -160, which is
// 200 modulo 360, and 170 + 200 - 180 = 190.
test.each([
  [-170, 170, 190],
  [170, -170, -190],
  [10, 725, 730],
])('%i degrees after %i are %i', (angle, previous, result) => {
  expect(unwrapAngle(angle, previous)).toBeCloseTo(result);
});

test('a rotation is read without the part that faces the camera', () => {
  const camera = new PerspectiveCamera();
  camera.position.set(1.4, 1, 2.6);
  camera.lookAt(0, 0, 0);
  camera.updateMatrixWorld();
  const pose = { ...effectPoseDefaults, rotationX: 20, rotationY: -35, rotation: 170 };
  const layer: EffectLayer = {
    name: '',
    image: '',
    columns: 1,
    rows: 1,
    color: '#ffffff',
    blend: 'add',
    facingAxes: ['x', 'y', 'z'],
    autoKey: [],
    base: pose,
    frames: [{ ms: 0 }],
  };
  const target = new Group();
  applyLayerRotation(target, pose, false, layer.facingAxes, camera);
  const read = () => readGizmo('rotate', target, layer, pose, false, camera);
  expect(read()).toEqual({ rotationX: 20, rotationY: -35, rotation: 170 });
  // A further 20 degrees about the local z axis give 190, not -170, because `pose` still holds 170
  // as the previous value.
  target.quaternion.multiply(new Quaternion().setFromAxisAngle(new Vector3(0, 0, 1), MathUtils.degToRad(20)));
  expect(read()).toEqual({ rotationX: 20, rotationY: -35, rotation: 190 });
});
