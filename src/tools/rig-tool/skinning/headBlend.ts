/*
 * Gives the skull in the loaded model's weighted meshes to the head bone, then brings the model
 * status and the bone tree up to date. Without a model or a head bone no weights change.
 */
import { updateModelStatus } from '../loading/modelStatus.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { viewerState } from '../state.ts';
import { headFrame } from './headFrame.ts';
import { blendHeadWeights } from './headWeights.ts';
import { distinctSkins, isWeighted } from './skinSlots.ts';

/** Binds the skull to the head bone. */
export function applyHeadBlend() {
  const { model, meshes } = viewerState;
  if (!model) return;
  stopAnimation(true);
  model.updateMatrixWorld(true);
  const frame = headFrame();
  if (!frame) return;
  // Shared skin data must be blended once only: a share of 0.5 applied twice would become 0.75.
  for (const mesh of distinctSkins(meshes.filter(isWeighted))) blendHeadWeights(mesh, frame);
  updateModelStatus();
  renderBoneTree();
}
