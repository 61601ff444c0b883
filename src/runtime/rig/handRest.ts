import type { Object3D, Vector3 } from 'three';
import { listSkinnedMeshes } from './cloneModel.ts';

/** Share of a point's skin weight that must lie on the hand. */
const handShare = 0.6;

/** Height of the lowest point of a hand as it is posed now; infinite when no skin hangs on it. */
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
