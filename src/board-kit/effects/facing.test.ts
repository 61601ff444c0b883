/*
 * Checks the rotation towards the camera by applying it to the unit vectors +z and +y and looking
 * at where the picture's front and top end up. The cases cover all axes, Y alone, no axes, and a
 * camera without perspective.
 */
import { OrthographicCamera, PerspectiveCamera, Quaternion, Vector3 } from 'three';
import { expect, it } from 'vitest';
import type { EffectFacingAxis } from './effectDocument.ts';
import { computeFacingQuaternion } from './facing.ts';

/**
 * The roll comes after `lookAt`, which sets the whole rotation and would discard an earlier one.
 */
function cameraAt(camera: PerspectiveCamera | OrthographicCamera, place: Vector3, roll = 0) {
  camera.position.copy(place);
  camera.lookAt(0, 0, 0);
  camera.rotateZ(roll);
  camera.updateMatrixWorld();
  return camera;
}

/** Directions of the picture's front and top. */
function face(camera: PerspectiveCamera | OrthographicCamera, place: Vector3, axes: EffectFacingAxis[]) {
  const turn = computeFacingQuaternion(new Quaternion(), camera, place, axes);
  return {
    forward: new Vector3(0, 0, 1).applyQuaternion(turn),
    up: new Vector3(0, 1, 0).applyQuaternion(turn),
  };
}

it('a picture that turns on all axes looks at the camera with its top up on the screen', () => {
  const camera = cameraAt(new PerspectiveCamera(), new Vector3(3, 2, -4), 0.5);
  const place = new Vector3(0.5, 0, 1);
  const { forward, up } = face(camera, place, ['x', 'y', 'z']);
  expect(forward.angleTo(camera.position.clone().sub(place))).toBeLessThan(1e-6);
  const right = new Vector3(1, 0, 0).applyQuaternion(camera.quaternion);
  // Away from the centre of the view the picture's plane is not parallel to the screen, so its top
  // may lean slightly sideways. At the centre both planes agree and the lean is zero.
  expect(up.dot(right)).toBeLessThan(0.12);
  const centre = face(camera, new Vector3(), ['x', 'y', 'z']);
  expect(centre.up.dot(right)).toBeCloseTo(0);
});

it('around the vertical axis alone it never tilts', () => {
  const camera = cameraAt(new PerspectiveCamera(), new Vector3(3, 2, -4));
  const { forward, up } = face(camera, new Vector3(), ['y']);
  expect(up.y).toBeCloseTo(1);
  expect(Math.atan2(forward.x, forward.z)).toBeCloseTo(Math.atan2(3, -4));
});

it.each([new Vector3(), new Vector3(5, 1, 2)])(
  'a camera without perspective is faced alike from %s',
  (place) => {
    // The view direction is the same everywhere: (0, 3, 4) divided by its length 5 gives (0, 0.6,
    // 0.8).
    const camera = cameraAt(new OrthographicCamera(), new Vector3(0, 3, 4));
    expect(face(camera, place, ['x', 'y', 'z']).forward.distanceTo(new Vector3(0, 0.6, 0.8))).toBeLessThan(
      1e-6,
    );
  },
);

it('without axes it stays as it is', () => {
  const camera = cameraAt(new PerspectiveCamera(), new Vector3(3, 2, -4));
  expect(face(camera, new Vector3(), []).forward.toArray()).toEqual([0, 0, 1]);
});
