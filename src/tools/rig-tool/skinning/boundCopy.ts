/*
 * Bakes a mesh's present pose into a new geometry, has the passed-in `bind` function work out four
 * bone slots per vertex from it, and wraps the result in a skinned mesh on the given skeleton.
 */
import { BufferAttribute, type Material, type Mesh, type Skeleton, SkinnedMesh } from 'three';
import type { createDistanceWeights } from './distanceWeights.ts';
import { slotsPerVertex } from './influences.ts';
import { posedGeometry } from './posedGeometry.ts';

/** Copies a mesh as it stands in the world, bound to a skeleton. The world matrices must be up to date. */
export function createBoundCopy(
  source: Mesh,
  material: Material | Material[],
  skeleton: Skeleton,
  bind: ReturnType<typeof createDistanceWeights>,
): SkinnedMesh {
  const geometry = posedGeometry(source);
  const { position, normal } = geometry.attributes;
  const { indices, weights } = bind(position!.array as Float32Array, (normal?.array as Float32Array) ?? null);
  geometry.setAttribute('skinIndex', new BufferAttribute(indices, slotsPerVertex));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, slotsPerVertex));
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();

  // Bones can carry vertices beyond the bounds computed above, so culling is switched off below to
  // keep the copy visible.
  const copy = new SkinnedMesh(geometry, material);
  copy.name = `${source.name || 'mesh'} [auto-skin]`;
  copy.userData.srcMesh = source;
  copy.renderOrder = source.renderOrder;
  copy.frustumCulled = false;
  // The new copy has no transform of its own, so its bind matrix is the identity, which suits
  // vertices that are already in world space.
  copy.bind(skeleton, copy.matrixWorld);
  return copy;
}
