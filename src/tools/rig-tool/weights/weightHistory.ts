/*
 * Keeps the edits of weights for undo, newest last, and refreshes what shows weights after a
 * change. An entry holds all edits of one click or stroke and is taken back as a whole. Whoever
 * applies edits pushes them and then calls the refresh; an undo refreshes by itself.
 */
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { computeSkinReport } from '../loading/skinReport.ts';
import { controls } from '../page/controls.ts';
import { noteChange } from '../saving/unsavedWork.ts';
import { selectBone } from '../skeleton/boneSelection.ts';
import { renderBoneTree } from '../skeleton/boneTree.ts';
import { viewerState } from '../state.ts';
import { undoWeightEdit, type WeightEdit } from './weightEdit.ts';
import { showToolStatus } from './weightTool.ts';

const longestHistory = 100;

const history: WeightEdit[][] = [];

const updateUndoButton = () => {
  controls.weightUndo.disabled = history.length === 0;
};

export function pushWeightUndo(edits: WeightEdit[]) {
  // A stroke that changed nothing must not cost an undo step.
  if (edits.length === 0) return;
  history.push(edits);
  noteChange();
  // The 101st entry pushes out the oldest, so 100 remain.
  if (history.length > longestHistory) history.shift();
  updateUndoButton();
}

export function clearWeightHistory() {
  history.length = 0;
  updateUndoButton();
}

/** Shows changed weights everywhere. */
export function refreshAfterWeightEdit() {
  // The report is replaced first, so that the steps after it find the new one.
  viewerState.skinReport = computeSkinReport();
  renderBoneTree();
  // This also refreshes the display while weight paint is on.
  selectBone(viewerState.selectedBone);
  if (!controls.weightPaint.checked) refreshDisplay();
  updateUndoButton();
}

/** Takes the last click or stroke back. False when its meshes are gone. */
export function undoLastEdits(): boolean {
  const edits = history.pop();
  if (!edits) return true;
  // The whole entry is checked before any edit is undone, so it is never taken back by half.
  if (edits.some(({ mesh, geometry }) => !viewerState.meshes.includes(mesh) || mesh.geometry !== geometry)) {
    return false;
  }
  // One entry may hold a vertex twice, say 0.2 to 0.3 and then 0.3 to 0.4. Backwards it ends at
  // 0.2, forwards it would end at 0.3.
  for (const edit of [...edits].reverse()) undoWeightEdit(edit);
  refreshAfterWeightEdit();
  showToolStatus(`تغییر ${edits.length} رأس برگردانده شد.`);
  return true;
}
