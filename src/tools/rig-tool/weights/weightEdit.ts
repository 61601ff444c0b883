import type { BufferGeometry, SkinnedMesh } from 'three';
import { isRootLikeBone } from '../skeleton/bones.ts';
import { slotsPerVertex } from '../skinning/influences.ts';
import { editableSkinSlots, markSkinChanged } from '../skinning/skinSlots.ts';
import type { BoneNode } from '../state.ts';
import { adjustVertexWeight } from './adjustVertexWeight.ts';

/** One changed vertex, with its bones and weights before the change. */
export interface WeightEdit {
  mesh: SkinnedMesh;
  geometry: BufferGeometry;
  vertex: number;
  indices: ArrayLike<number>;
  weights: ArrayLike<number>;
  /** Weight of the edited bone. */
  before: number;
  after: number;
}

/** The bone that takes the weight of a vertex's only bone. */
function findFallback(bone: BoneNode, bones: readonly BoneNode[]): number | null {
  for (let ancestor = bone.parent; ancestor; ancestor = ancestor.parent) {
    const index = bones.indexOf(ancestor);
    if (index >= 0 && !isRootLikeBone(ancestor)) return index;
  }
  const first = bones.findIndex((other) => other !== bone && !isRootLikeBone(other));
  return first < 0 ? null : first;
}

function markChanged(mesh: SkinnedMesh) {
  markSkinChanged(mesh.geometry);
  // Null makes the renderer recompute the bounds, although three's types do not allow it.
  Object.assign(mesh, { boundingBox: null, boundingSphere: null });
}

/** Changes the weight of a bone on a vertex; null when it cannot change. */
export function applyWeightEdit(
  mesh: SkinnedMesh,
  vertex: number,
  bone: BoneNode,
  delta: number,
): WeightEdit | null {
  const bones: readonly BoneNode[] = mesh.skeleton.bones;
  const target = bones.indexOf(bone);
  if (target < 0) return null;
  const { geometry } = mesh;
  const slots = editableSkinSlots(geometry);
  const start = vertex * slotsPerVertex;
  const indices = slots.indices.slice(start, start + slotsPerVertex);
  const weights = slots.weights.slice(start, start + slotsPerVertex);
  const adjusted = adjustVertexWeight(indices, weights, target, delta, findFallback(bone, bones));
  if (!adjusted) return null;
  slots.indices.set(adjusted.indices, start);
  slots.weights.set(adjusted.weights, start);
  markChanged(mesh);
  return { mesh, geometry, vertex, indices, weights, before: adjusted.before, after: adjusted.after };
}

export function undoWeightEdit({ mesh, geometry, vertex, indices, weights }: WeightEdit) {
  const slots = editableSkinSlots(geometry);
  slots.indices.set(indices, vertex * slotsPerVertex);
  slots.weights.set(weights, vertex * slotsPerVertex);
  markChanged(mesh);
}
