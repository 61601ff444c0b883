/*
 * Places one box behind another and checks that the picture finds the vertices under a brush and
 * tells hidden ones from visible ones, with both kinds of camera. It also covers picking, a miss
 * beside the boxes, and noticing that the camera has moved.
 */
import {
  Bone,
  BoxGeometry,
  BufferAttribute,
  OrthographicCamera,
  PerspectiveCamera,
  Skeleton,
  SkinnedMesh,
} from 'three';
import { expect, test } from 'vitest';
import { drawBodyPicture } from './bodyPicture.ts';

/** A box of 1 around a place, with its only bone there. */
function createBox(z = 0): SkinnedMesh {
  const geometry = new BoxGeometry(1, 1, 1, 4, 4, 4);
  const { count } = geometry.getAttribute('position');
  const weights = Float32Array.from({ length: count * 4 }, (_, slot) => (slot % 4 === 0 ? 1 : 0));
  geometry.setAttribute('skinIndex', new BufferAttribute(new Uint16Array(count * 4), 4));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
  const mesh = new SkinnedMesh(geometry);
  const bone = new Bone();
  mesh.bind(new Skeleton([bone]));
  // Moved only after binding, so the box is shifted by its pose while the geometry stays around
  // the origin.
  bone.position.z = z;
  bone.updateMatrixWorld();
  return mesh;
}

const cameras = [
  new PerspectiveCamera(45, 1, 0.01, 100),
  // The vertices of front and back lie exactly behind each other.
  new OrthographicCamera(-2, 2, 2, -2, -10, 100),
];

test.each(cameras)('a brush reaches only what is seen: $type', (camera) => {
  camera.position.z = 4;
  camera.updateMatrixWorld();
  const boxes = [createBox(), createBox(-3)];
  const picture = drawBodyPicture(boxes, camera, 400, 400);
  const found = picture.verticesWithin(200, 200, 20);
  const seen = found.filter((vertex) => !picture.isHidden(vertex, 0.002)).map(picture.sourceOf);
  expect(found.length).toBeGreaterThan(seen.length);
  // In the orthographic view the front vertices are 0.25 units or 25 pixels apart, so a radius of
  // 20 around the centre reaches just one of them.
  expect(seen).toHaveLength(1);
  const { mesh, vertex } = seen[0]!;
  expect(mesh).toBe(boxes[0]);
  expect(mesh.geometry.getAttribute('position').getZ(vertex)).toBe(0.5);
  expect(picture.pick(205, 203)).toMatchObject({ mesh, vertex, distance: Math.hypot(5, 3) });
  expect(picture.pick(10, 10)).toBeNull();

  expect(picture.shows(camera, 400, 400)).toBe(true);
  camera.position.x = 0.1;
  // shows() compares matrices, so the new position counts only once they are updated.
  camera.updateMatrixWorld();
  expect(picture.shows(camera, 400, 400)).toBe(false);
});
