import {
  BufferAttribute,
  type BufferGeometry,
  type Material,
  type Mesh,
  type Skeleton,
  SkinnedMesh,
} from 'three';
import type { createDistanceWeights } from './distanceWeights.ts';
import { slotsPerVertex } from './influences.ts';
import { posedVertices } from './posedVertices.ts';

/** Turns the triangles of a mirrored mesh, whose outside would be inside otherwise. */
function flipTriangles(geometry: BufferGeometry) {
  const count = geometry.index?.count ?? geometry.getAttribute('position').count;
  const cornerOf = (place: number) => geometry.index?.getX(place) ?? place;
  const corners = Array.from({ length: count }, (_, place) =>
    cornerOf(place - (place % 3) + 2 - (place % 3)),
  );
  geometry.setIndex(corners);
}

/** Copies a mesh as it stands in the world, bound to a skeleton. The world matrices must be up to date. */
export function createBoundCopy(
  source: Mesh,
  material: Material | Material[],
  skeleton: Skeleton,
  bind: ReturnType<typeof createDistanceWeights>,
): SkinnedMesh {
  const geometry = source.geometry.clone();
  geometry.userData = {};
  const positions = posedVertices(source);
  geometry.applyMatrix4(source.matrixWorld);
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  let normals: Float32Array | null = null;
  if (geometry.getAttribute('normal')) {
    normals = posedVertices(source, 'normal');
    geometry.setAttribute('normal', new BufferAttribute(normals, 3));
    geometry.normalizeNormals();
  }
  if (source.matrixWorld.determinant() < 0) flipTriangles(geometry);
  const { indices, weights } = bind(positions, normals);
  geometry.setAttribute('skinIndex', new BufferAttribute(indices, slotsPerVertex));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, slotsPerVertex));
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();

  const copy = new SkinnedMesh(geometry, material);
  copy.name = `${source.name || 'mesh'} [auto-skin]`;
  copy.userData.srcMesh = source;
  copy.renderOrder = source.renderOrder;
  copy.frustumCulled = false;
  copy.bind(skeleton, copy.matrixWorld);
  return copy;
}
