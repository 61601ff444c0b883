/*
 * Blends the head bone into the vertices of one mesh, by the share that `headWeight` gives for
 * each posed position. The weights are changed in place, so a second call on the same mesh
 * strengthens partial shares further.
 */
import { type SkinnedMesh, Vector3 } from 'three';
import { boneIndexIn } from '../skeleton/bones.ts';
import { type HeadFrame, headWeight, leastHeadWeight } from './headFrame.ts';
import { blendInfluence, slotsPerVertex } from './influences.ts';
import { posedVertices } from './posedVertices.ts';
import { editableSkinSlots, markSkinChanged } from './skinSlots.ts';

/** Binds the skull of a mesh to the head bone; returns the number of changed vertices. */
export function blendHeadWeights(mesh: SkinnedMesh, frame: HeadFrame): number {
  const head = boneIndexIn(mesh, frame.head);
  // A mesh whose skeleton lacks the head bone stays as it is.
  if (head < 0) return 0;
  const positions = posedVertices(mesh);
  const { indices, weights } = editableSkinSlots(mesh.geometry);
  const point = new Vector3();
  let changed = 0;
  for (let vertex = 0; vertex < positions.length / 3; vertex += 1) {
    const amount = headWeight(point.fromArray(positions, vertex * 3), frame);
    // Skipped vertices keep their slots exactly, without being sorted or scaled to a sum of 1.
    if (amount < leastHeadWeight) continue;
    blendInfluence(indices, weights, head, amount, vertex * slotsPerVertex);
    changed += 1;
  }
  if (changed > 0) markSkinChanged(mesh.geometry);
  return changed;
}
