/*
 * Runs the limb correction on the loaded model's weighted meshes and then refreshes what the
 * viewer shows. Animation and weight paint are ended first, and the world matrices are updated
 * before any vertex is measured.
 */
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { clearWeightPaint } from '../display/weightPaint.ts';
import { updateModelStatus } from '../loading/modelStatus.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { viewerState } from '../state.ts';
import { releaseAllLimbWeights } from './limbWeights.ts';
import { isWeighted } from './skinSlots.ts';

/** Takes belly and armpits off the thighs and upper arms; returns the number of changed vertices. */
export function fixLimbWeights(): number {
  const { model, meshes, bones } = viewerState;
  // Without a model or bones it returns before the animation or the display is touched.
  if (!model || bones.length === 0) return 0;
  stopAnimation(true);
  clearWeightPaint();
  model.updateMatrixWorld(true);
  const changed = releaseAllLimbWeights(meshes.filter(isWeighted));
  updateModelStatus();
  renderBoneTree();
  refreshDisplay();
  return changed;
}
