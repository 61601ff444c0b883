/*
 * Paints the selected bone's weight onto the shown bodies with the pointer. A stroke begins with
 * the primary button, gathers edits as the pointer moves, and ends on release, cancel, lost
 * capture or window blur; its edits then go to the undo history together. Two module variables
 * hold the state: the running stroke, or null, and the pointer's last place, from which the ring
 * is drawn. Vertices are found through a picture of the bodies that is drawn at the start and
 * again when the view changes.
 */
import { refreshDisplay } from '../display/refreshDisplay.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { boneIndexIn, nodeNameOf } from '../skeleton/bones.ts';
import { activeCamera, placeOnStage } from '../stage/stage.ts';
import { type BoneNode, viewerState } from '../state.ts';
import type { BodyPicture } from './bodyPicture.ts';
import { applyWeightEdit, type WeightEdit } from './weightEdit.ts';
import { pushWeightUndo, refreshAfterWeightEdit } from './weightHistory.ts';
import { drawShownBodies, isBrushActive, readDelta, showToolStatus, weightTool } from './weightTool.ts';

interface BrushStroke {
  pointerId: number;
  bone: BoneNode;
  /**
   * Read once at the start, so a changed amount takes effect with the next stroke.
   */
  delta: number;
  edits: WeightEdit[];
  /** Vertices that the stroke has already changed, by their numbers in the picture. */
  visited: Set<number>;
  picture: BodyPicture;
  x: number;
  y: number;
}

let stroke: BrushStroke | null = null;
let pointer: { clientX: number; clientY: number } | null = null;

const radiusOf = () => controls.brushRadius.valueAsNumber;

/** Surfaces closer to a vertex than this do not hide it. */
const visibleWithin = () => viewerState.modelHeight * 0.001;

/** Places the ring at the pointer. */
export function updateBrushCursor(event?: PointerEvent) {
  // A call without an event reuses the last place, so the ring can be updated while the pointer
  // rests.
  if (event) pointer = { clientX: event.clientX, clientY: event.clientY };
  const { stage, viewport, brushCursor } = controls;
  const place = pointer && placeOnStage(pointer);
  const isOver =
    place !== null &&
    place.x >= 0 &&
    place.y >= 0 &&
    place.x <= stage.clientWidth &&
    place.y <= stage.clientHeight;
  const isShown = isBrushActive() && isOver;
  brushCursor.classList.toggle('hidden', !isShown);
  if (!pointer || !isShown) return;
  // The ring is positioned relative to the viewport element: with its left edge at 300, a clientX
  // of 450 becomes 150px.
  const { left, top } = viewport.getBoundingClientRect();
  const size = `${2 * radiusOf()}px`;
  Object.assign(brushCursor.style, {
    width: size,
    height: size,
    left: `${pointer.clientX - left}px`,
    top: `${pointer.clientY - top}px`,
  });
  brushCursor.classList.toggle('subtract', weightTool.sign < 0);
}

function hideBrushCursor() {
  // Without a pointer there is no place, so the update below hides the ring.
  pointer = null;
  updateBrushCursor();
}

/** Changes the visible vertices within the ring, each once per stroke; returns whether there were any. */
function brushDab(current: BrushStroke, x: number, y: number): boolean {
  const { picture, visited, bone, delta, edits } = current;
  const tolerance = visibleWithin();
  let isPainted = false;
  for (const number of picture.verticesWithin(x, y, radiusOf())) {
    // Neighbouring dabs overlap; without this check a vertex under three of them would get a delta
    // of 0.1 three times.
    if (visited.has(number)) continue;
    const { mesh, vertex } = picture.sourceOf(number);
    // Vertices skipped here are not marked as visited, so one that is hidden now can still be
    // painted if the view changes during the stroke.
    if (boneIndexIn(mesh, bone) < 0 || picture.isHidden(number, tolerance)) continue;
    visited.add(number);
    const edit = applyWeightEdit(mesh, vertex, bone, delta);
    if (edit) edits.push(edit);
    // Counts even when no edit came back, for example because the weight is already at its limit,
    // so the status is still shown.
    isPainted = true;
  }
  return isPainted;
}

function showStroke({ edits, bone }: BrushStroke) {
  refreshDisplay();
  showToolStatus(`قلم‌مو: ${edits.length} رأس · ${nodeNameOf(bone)}`);
}

function startStroke(event: PointerEvent) {
  const { selectedBone, rigPreview, animMode } = viewerState;
  const delta = readDelta();
  if (!selectedBone || rigPreview || delta === null) {
    showToolStatus('یک استخوان انتخاب کنید، پیش‌نمایش را متوقف کنید و مقدار تغییر را بین ۰٫۰۱ و ۱ قرار دهید.');
    return;
  }
  // Has to come before the picture is drawn, because the picture keeps the pose of that moment.
  if (animMode) stopAnimation(true);
  const { pointerId } = event;
  const place = placeOnStage(event);
  stroke = {
    pointerId,
    bone: selectedBone,
    delta,
    edits: [],
    visited: new Set(),
    picture: drawShownBodies(),
    ...place,
  };
  // Capture keeps the pointer's events coming to the stage when it is dragged outside.
  controls.stage.setPointerCapture(pointerId);
  updateBrushCursor(event);
  if (brushDab(stroke, place.x, place.y)) showStroke(stroke);
}

/** Paints from the last place to the pointer without gaps. */
function continueStroke(current: BrushStroke, event: PointerEvent) {
  const { stage } = controls;
  // The visited numbers outlive a redraw, which relies on the new picture numbering the same
  // meshes in the same order.
  if (!current.picture.shows(activeCamera(), stage.clientWidth, stage.clientHeight)) {
    current.picture = drawShownBodies();
  }
  const { x, y } = placeOnStage(event);
  const from = { x: current.x, y: current.y };
  // Dabs lie at most half a radius apart: 100 pixels with a radius of 20 make 10 steps. The
  // minimum of 1 also avoids dividing by zero when the pointer has not moved.
  const steps = Math.max(1, Math.ceil(Math.hypot(x - from.x, y - from.y) / (radiusOf() * 0.5)));
  let isPainted = false;
  // Starts at 1 because the last place was already painted by the previous dab.
  for (let step = 1; step <= steps; step += 1) {
    const part = step / steps;
    const isHit = brushDab(current, from.x + (x - from.x) * part, from.y + (y - from.y) * part);
    // The dab runs in its own statement, since ||= would skip the call after the first hit.
    isPainted ||= isHit;
  }
  Object.assign(current, { x, y });
  if (isPainted) showStroke(current);
}

export function endBrushStroke() {
  if (!stroke) return;
  const { pointerId, edits } = stroke;
  // Cleared before the capture is released, so the lostpointercapture event that follows finds no
  // stroke to end again.
  stroke = null;
  if (controls.stage.hasPointerCapture(pointerId)) controls.stage.releasePointerCapture(pointerId);
  pushWeightUndo(edits);
  if (edits.length === 0) return;
  refreshAfterWeightEdit();
  showToolStatus(`قلم‌مو: وزن ${edits.length} رأس تغییر کرد.`);
}

export function wireBrush() {
  const { stage } = controls;
  // The capture phase comes before the listeners of the orbit controls and the bone picking.
  const first = { capture: true };
  stage.addEventListener(
    'pointerdown',
    (event) => {
      if (event.button !== 0 || !isBrushActive()) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      // A second pointer is kept from the other listeners too, but cannot replace the running
      // stroke.
      if (!stroke) startStroke(event);
    },
    first,
  );
  stage.addEventListener('pointermove', (event) => {
    updateBrushCursor(event);
    // With no stroke the left side is undefined, which equals no pointer id, so other pointers and
    // plain hovering only move the ring.
    if (stroke?.pointerId === event.pointerId) continueStroke(stroke, event);
  });
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    stage.addEventListener(
      type,
      (event) => {
        if (stroke?.pointerId !== event.pointerId) return;
        event.stopImmediatePropagation();
        endBrushStroke();
      },
      first,
    );
  }
  stage.addEventListener('pointerleave', hideBrushCursor);
  window.addEventListener('blur', () => {
    // The release may happen outside the window and never arrive, so the stroke is closed here
    // with its undo step.
    endBrushStroke();
    hideBrushCursor();
  });
}
