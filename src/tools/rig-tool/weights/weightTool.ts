/*
 * Holds the mode and sign of the weight tool and what its other modules read from the page: the
 * step, the editable meshes and a picture of them for picking. The functions read controls and
 * state at each call, so nothing here has to be told about a change.
 */
import { normalizeNumber } from '#ui/fields/typedNumber.ts';
import { controls } from '../page/controls.ts';
import { isWeighted } from '../skinning/skinSlots.ts';
import { activeCamera } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { drawBodyPicture } from './bodyPicture.ts';

export const weightTool = {
  mode: 'vertex' as 'vertex' | 'brush',
  /** 1 adds weight, -1 takes it away. */
  sign: 1 as 1 | -1,
};

export const chooseVertexHint = 'استخوان را از فهرست انتخاب کنید؛ سپس روی یک رأس کلیک کنید.';

export const isBrushActive = () => controls.weightTool.checked && weightTool.mode === 'brush';

export function showToolStatus(text: string) {
  controls.weightToolStatus.textContent = text;
}

/** Change of the weight by one click or stroke; null when the field holds none that is allowed. */
export function readDelta(): number | null {
  // An empty field gives 0 and other text gives NaN; both fail the range check. A step of 0.25
  // with sign -1 gives -0.25.
  const step = Number(normalizeNumber(controls.weightStep.value));
  return step >= 0.01 && step <= 1 ? step * weightTool.sign : null;
}

export const editableSkinnedMeshes = () =>
  viewerState.meshes.filter(isWeighted).filter(({ visible }) => visible);

export function drawShownBodies() {
  const { clientWidth, clientHeight } = controls.stage;
  const camera = activeCamera();
  viewerState.model?.updateMatrixWorld(true);
  // A click can come between two frames, before the renderer has brought the matrices of model and
  // camera up to date.
  camera.updateMatrixWorld();
  return drawBodyPicture(editableSkinnedMeshes(), camera, clientWidth, clientHeight);
}
