import { updateModelStatus } from '../loading/modelStatus.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { viewerState } from '../state.ts';
import { headFrame } from './headFrame.ts';
import { blendHeadWeights } from './headWeights.ts';
import { distinctSkins, isWeighted } from './skinSlots.ts';

/** Binds the skull to the head bone; returns the number of changed vertices. */
export function applyHeadBlend(): number {
  const { model, meshes } = viewerState;
  if (!model) return 0;
  stopAnimation(true);
  model.updateMatrixWorld(true);
  const frame = headFrame();
  if (!frame) return 0;
  const skins = distinctSkins(meshes.filter(isWeighted));
  const changed = skins.reduce((total, mesh) => total + blendHeadWeights(mesh, frame), 0);
  updateModelStatus();
  renderBoneTree();
  return changed;
}
