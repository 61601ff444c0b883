/*
 * Keeps an HTML label beside each joint by projecting the joint's world position onto the stage.
 * The labels in `viewerState.labelEls` run parallel to `bones`; they are rebuilt when their number
 * differs and are otherwise only moved.
 */
import { Vector3 } from 'three';
import { controls } from '../page/controls.ts';
import { makeElement } from '../page/makeElement.ts';
import { isRootLikeBone, nodeNameOf } from '../skeleton/bones.ts';
import { activeCamera } from '../stage/stage.ts';
import { viewerState } from '../state.ts';

/**
 * Root-like bones get a label too, marked as hidden, so that an index means the same bone in both
 * lists.
 */
function createLabels() {
  const state = viewerState;
  state.labelEls = state.bones.map((bone) => {
    const label = makeElement('div', 'bone-label', { textContent: nodeNameOf(bone) });
    if (isRootLikeBone(bone)) label.dataset.hidden = '1';
    return label;
  });
  controls.boneLabels.replaceChildren(...state.labelEls);
}

const place = new Vector3();

/** Writes the names of the bones beside their joints. */
export function updateBoneLabels() {
  const { rigPreview, showBoneNames, bones } = viewerState;
  const layer = controls.boneLabels;
  if (rigPreview || !showBoneNames || bones.length === 0 || !controls.showSkeleton.checked) {
    // Emptying the layer makes the count below differ, so the labels are built anew when they are
    // wanted again.
    if (layer.firstChild) layer.replaceChildren();
    return;
  }
  if (layer.childElementCount !== bones.length) createLabels();
  const { clientWidth, clientHeight } = controls.stage;
  const camera = activeCamera();
  for (const [index, bone] of bones.entries()) {
    const { style, dataset } = viewerState.labelEls[index]!;
    place.setFromMatrixPosition(bone.matrixWorld).project(camera);
    // After projection, z is above 1 beyond the far plane and also for points behind a perspective
    // camera.
    const isShown = place.z <= 1 && dataset.hidden !== '1';
    style.display = isShown ? '' : 'none';
    if (!isShown) continue;
    // Projected coordinates run from -1 to 1: an x of 0.5 on a stage 800 px wide gives 600 px. The
    // sign of y is turned because it grows downwards in CSS.
    style.left = `${(place.x * 0.5 + 0.5) * clientWidth}px`;
    style.top = `${(-place.y * 0.5 + 0.5) * clientHeight}px`;
  }
}
