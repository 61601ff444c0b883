import type { Object3D, Vector3 } from 'three';
import { listSkinnedMeshes } from './cloneModel.ts';

/** Minimum share of a vertex's skin weights on the hand's bones. */
const handShare = 0.6;

/** Height of the lowest vertex of a hand in its current pose; infinite when no skin is bound to it. */
export function measureHandRestHeight(root: Object3D, hand: Object3D, scratch: Vector3): number {
  root.updateWorldMatrix(true, false);
  root.updateMatrixWorld();
  const handNodes = new Set<Object3D>();
  hand.traverse((node) => handNodes.add(node));
  let lowest = Number.POSITIVE_INFINITY;
  for (const mesh of listSkinnedMeshes(root)) {
    const isHandBone = mesh.skeleton.bones.map((bone) => handNodes.has(bone));
    const indices = mesh.geometry.getAttribute('skinIndex');
    const weights = mesh.geometry.getAttribute('skinWeight');
    for (let vertex = 0; vertex < indices.count; vertex += 1) {
      let share = 0;
      for (let place = 0; place < 4; place += 1) {
        if (isHandBone[indices.getComponent(vertex, place)]) share += weights.getComponent(vertex, place);
      }
      if (share <= handShare) continue;
      mesh.getVertexPosition(vertex, scratch);
      lowest = Math.min(lowest, mesh.localToWorld(scratch).y);
    }
  }
  return lowest;
}
