import { Mesh, type Object3D } from 'three';
import { nodeNameOf } from '../skeleton/bones.ts';
import { slotsPerVertex } from '../skinning/influences.ts';
import { posedVertices } from '../skinning/posedVertices.ts';
import { isWeighted } from '../skinning/skinSlots.ts';

/** Whether a vertex is bound to a bone that the mesh's skeleton does not have. */
function lacksBones(mesh: Mesh): boolean {
  if (!isWeighted(mesh)) return false;
  const indices = mesh.geometry.getAttribute('skinIndex');
  const weights = mesh.geometry.getAttribute('skinWeight');
  for (let vertex = 0; vertex < indices.count; vertex += 1) {
    for (let slot = 0; slot < slotsPerVertex; slot += 1) {
      const isBound = weights.getComponent(vertex, slot) !== 0;
      if (isBound && !mesh.skeleton.bones[indices.getComponent(vertex, slot)]) return true;
    }
  }
  return false;
}

/** The reason for which a model that was read cannot be shown, or null. */
export function findModelFault(root: Object3D): string | null {
  root.updateWorldMatrix(true, true);
  let fault: string | null = null;
  root.traverse((node) => {
    if (fault || !(node instanceof Mesh) || !node.geometry.getAttribute('position')) return;
    if (lacksBones(node)) {
      fault = `مش «${nodeNameOf(node)}» به استخوان‌هایی وصل است که در اسکلت فایل نیستند.`;
    } else if (!posedVertices(node).every(Number.isFinite)) {
      fault = `جای بعضی از رأس‌های مش «${nodeNameOf(node)}» عدد معتبری نیست.`;
    }
  });
  return fault;
}
