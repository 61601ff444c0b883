/*
 * Wires the controls of the weight tool and turns a click on the stage into an edit of one vertex.
 * Mode and sign live in `weightTool`; the buttons write them there and then refresh what depends
 * on them. A click passes a row of checks, changes the weight, goes into the undo history and
 * refreshes the views. A running brush stroke is ended before the mode changes, before an undo and
 * before a reset.
 */
import { normalizeNumber, stepNumber } from '#ui/fields/typedNumber.ts';
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { markSwitch } from '../page/markSwitch.ts';
import { attachGizmo } from '../skeleton/boneSelection.ts';
import { boneIndexIn, nodeNameOf } from '../skeleton/bones.ts';
import { placeOnStage } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { endBrushStroke, updateBrushCursor, wireBrush } from './brush.ts';
import { removeVertexMarkers } from './vertexMarkers.ts';
import { applyWeightEdit } from './weightEdit.ts';
import {
  clearWeightHistory,
  pushWeightUndo,
  refreshAfterWeightEdit,
  undoLastEdits,
} from './weightHistory.ts';
import {
  chooseVertexHint,
  drawShownBodies,
  isBrushActive,
  readDelta,
  showToolStatus,
  weightTool,
} from './weightTool.ts';

/** Largest distance in pixels between a click and the vertex it changes. */
const clickRadius = 14;

/** Forgets all edits, for another model or another geometry. */
export function resetWeightEditing() {
  // The stroke ends before the history is cleared, so that nothing it may add on ending stays
  // behind.
  endBrushStroke();
  removeVertexMarkers();
  clearWeightHistory();
  showToolStatus(chooseVertexHint);
}

/** Changes the clicked vertex; returns what to tell about it. */
function editClickedVertex(event: PointerEvent): string {
  // Each failed check returns its message before any weight has changed. Those that need only the
  // state and the field come first, because picking has to draw the bodies.
  const { selectedBone: bone, rigPreview } = viewerState;
  if (rigPreview) return 'ابتدا انیمیشن پیش‌نمایش را متوقف کنید.';
  if (!bone) return 'ابتدا یک استخوان را از فهرست انتخاب کنید.';
  const delta = readDelta();
  if (delta === null) return 'مقدار هر کلیک باید بین ۰٫۰۱ و ۱ باشد.';
  const { x, y } = placeOnStage(event);
  const picked = drawShownBodies().pick(x, y);
  if (!picked) return 'روی یک رأس از مش اسکین‌شده کلیک کنید.';
  const { mesh, vertex, distance } = picked;
  if (boneIndexIn(mesh, bone) < 0) return 'این استخوان در اسکلت مش انتخاب‌شده نیست.';
  // A distance of 13.9 pixels is accepted and 14 is refused.
  if (distance >= clickRadius) {
    return 'نزدیک‌تر به یکی از نقطه‌های سفید کلیک کنید؛ برای دقت بیشتر زوم کنید.';
  }
  const edit = applyWeightEdit(mesh, vertex, bone, delta);
  if (!edit) return 'وزن به حد مجاز رسیده یا استخوان دیگری برای دریافت وزن وجود ندارد.';
  // A click is an entry with one edit; the history takes lists because an undo takes back a whole
  // entry.
  pushWeightUndo([edit]);
  refreshAfterWeightEdit();
  return `رأس ${vertex} · ${nodeNameOf(bone)}: ${edit.before.toFixed(2)} ← ${edit.after.toFixed(2)}`;
}

/** The click on a vertex while the weight tool is on. */
export function clickVertexWeight(event: PointerEvent) {
  showToolStatus(editClickedVertex(event));
}

/**
 * The class gives the look, `aria-pressed` tells screen readers the same; set both together.
 */
function press(button: HTMLButtonElement, isPressed: boolean) {
  button.classList.toggle('active', isPressed);
  button.setAttribute('aria-pressed', String(isPressed));
}

/**
 * Derives everything from the mode and the switch, so it can run after either has changed. It also
 * replaces the status text with the hint for the mode.
 */
function refreshWeightMode() {
  endBrushStroke();
  const isBrush = weightTool.mode === 'brush';
  controls.stage.classList.toggle('vertex-editing', controls.weightTool.checked);
  // Unlike the class above, which follows the switch in both modes, this one needs the tool to be
  // on and in brush mode.
  controls.stage.classList.toggle('brush-editing', isBrushActive());
  controls.brushSettings.classList.toggle('hidden', !isBrush);
  press(controls.weightModeBrush, isBrush);
  press(controls.weightModeVertex, !isBrush);
  showToolStatus(
    isBrush
      ? 'استخوان را انتخاب کنید و با کلیک چپ روی سطح مدل بکشید؛ کلیک راست برای جابجایی دوربین است.'
      : chooseVertexHint,
  );
  updateBrushCursor();
}

/**
 * Runs after the browser has changed `checked`, so it reads the new state. Switching the tool off
 * leaves weight paint as it is.
 */
function toggleWeightTool() {
  const isOn = controls.weightTool.checked;
  controls.weightToolPanel.classList.toggle('hidden', !isOn);
  markSwitch(controls.weightTool);
  refreshWeightMode();
  if (isOn) {
    if (viewerState.animMode) stopAnimation(true);
    // Setting `checked` from code fires no change event, so the look of the switch and the display
    // are refreshed by hand here and below.
    controls.weightPaint.checked = true;
    markSwitch(controls.weightPaint);
  }
  attachGizmo();
  refreshDisplay();
}

/**
 * Call it once: a second call would add the inline listeners again, and one click on undo would
 * take back two entries.
 */
export function wireWeightEditing() {
  wireBrush();
  controls.weightTool.addEventListener('change', toggleWeightTool);
  for (const [button, mode] of [
    [controls.weightModeBrush, 'brush'],
    [controls.weightModeVertex, 'vertex'],
  ] as const) {
    button.addEventListener('click', () => {
      weightTool.mode = mode;
      refreshWeightMode();
    });
  }
  for (const [button, sign] of [
    [controls.weightAdd, 1],
    [controls.weightSubtract, -1],
  ] as const) {
    button.addEventListener('click', () => {
      // Both buttons are set from the same sign, so exactly one of them looks pressed after a
      // click.
      weightTool.sign = sign;
      press(controls.weightAdd, sign > 0);
      press(controls.weightSubtract, sign < 0);
      updateBrushCursor();
    });
  }
  controls.brushRadius.addEventListener('input', () => {
    controls.brushRadiusValue.textContent = `${controls.brushRadius.value} px`;
    updateBrushCursor();
  });
  controls.weightStep.addEventListener('keydown', (event) => {
    const { value } = controls.weightStep;
    const next = stepNumber(normalizeNumber(value), event.key, { min: 0.01, max: 1, step: 0.01 });
    // Without a next number the key keeps its normal effect in the field, such as typing a digit.
    if (next === null) return;
    event.preventDefault();
    controls.weightStep.value = next;
  });
  controls.weightUndo.addEventListener('click', () => {
    endBrushStroke();
    // False means that the newest entry belongs to meshes or geometries that are gone, so the
    // whole history is dropped. An empty history returns true and resets nothing.
    if (!undoLastEdits()) resetWeightEditing();
  });
}
