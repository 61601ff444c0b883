/*
 * Turns edits of the selected layer's pose into changed key frames or into pendingEdits, the
 * values in the store that have no key yet. The functions take the current state, compute new
 * frames with the key helpers and hand them to patchLayer. Once a value has been written to a key,
 * its pending edit is dropped, since it would otherwise keep covering the keyed value.
 */
import {
  frameHasValues,
  removeEffectKey,
  removeKeyProperty,
  setEffectKey,
  splitPoseEdit,
} from '#board-kit/effects/editKeys.ts';
import {
  type EffectPose,
  type EffectPoseProperty,
  effectPoseProperties,
} from '#board-kit/effects/effectDocument.ts';
import { evaluateLayerPose } from '#board-kit/effects/layerPose.ts';
import {
  displayedPose,
  editorStore,
  frameAtTime,
  patchLayer,
  recordUndo,
  seekTo,
  selectedLayer,
} from './editor.ts';

const { getState, setState } = editorStore;

/** Smaller differences are caused by rounding. */
const tolerance = 0.000001;

/** Changes the pose at the current time: properties with automatic keys get one, others stay pending. */
export function applyEdit(values: Partial<EffectPose>) {
  // The state is captured before seekTo, and the pending edits are later rebuilt from this copy,
  // so the result doesn't depend on what seeking does to them.
  const state = getState();
  const { ms, pendingEdits } = state;
  const layer = selectedLayer(state);
  const pose = evaluateLayerPose(layer, ms);
  const { keyed, preview } = splitPoseEdit(layer, { ...pose, ...pendingEdits }, values);
  const hasKeys = Object.keys(keyed).length > 0;
  // An edit that yields neither a key nor a pending value ends here, without pausing or adding an
  // undo step.
  if (!hasKeys && Object.keys(preview).length === 0) return;
  seekTo(ms);
  if (hasKeys) patchLayer({ frames: setEffectKey(layer.frames, ms, keyed) });
  else recordUndo();
  const pending = { ...pendingEdits, ...preview };
  for (const property of effectPoseProperties) {
    const value = pending[property];
    // A pending value equal to the evaluated pose has nothing left to show. With x at 0.5, a
    // pending 0.5000001 differs by 0.0000001 and is removed, while 0.51 stays.
    const isUnchanged = value !== undefined && Math.abs(value - pose[property]) < tolerance;
    if (property in keyed || isUnchanged) delete pending[property];
  }
  setState({ pendingEdits: pending });
}

/** Adds a key with the whole displayed pose at the current time. */
export function setKeyframe() {
  const state = getState();
  const pose = displayedPose(state);
  seekTo(state.ms);
  patchLayer({ frames: setEffectKey(selectedLayer(state).frames, state.ms, pose) });
  setState({ pendingEdits: {} });
}

/** Adds or removes the key of one property at the current time. */
export function toggleKey(property: EffectPoseProperty) {
  const state = getState();
  const { ms, pendingEdits } = state;
  const layer = selectedLayer(state);
  seekTo(ms);
  if (frameAtTime(state)?.[property] !== undefined) {
    patchLayer({ frames: removeKeyProperty(layer.frames, ms, property) });
  } else {
    // The new key takes the value being shown, pending or interpolated, so adding it doesn't make
    // the layer jump at this time.
    const value = pendingEdits[property] ?? evaluateLayerPose(layer, ms)[property];
    patchLayer({ frames: setEffectKey(layer.frames, ms, { [property]: value }) });
  }
  // Drops the pending edit of this property and keeps those of the others.
  const { [property]: _, ...pending } = pendingEdits;
  setState({ pendingEdits: pending });
}

/**
 * Moves the frame at exactly this time by removing it and setting its values at the new time.
 * Nothing happens if there is no such frame, it holds no values or the times are equal. Afterwards
 * inner frames without values are filtered out, but the first and last stay even when empty.
 * Seeking comes last, so the editor ends at the moved key.
 */
export function moveKey(from: number, to: number) {
  const { frames } = selectedLayer(getState());
  const moved = frames.find(({ ms }) => ms === from);
  if (!moved || !frameHasValues(moved) || from === to) return;
  const { ms: _, ...values } = moved;
  const changed = setEffectKey(removeEffectKey(frames, from), to, values);
  patchLayer({
    frames: changed.filter((frame, i) => i === 0 || i === changed.length - 1 || frameHasValues(frame)),
  });
  setState({ pendingEdits: {} });
  seekTo(to);
}

export function deleteKey(ms: number) {
  patchLayer({ frames: removeEffectKey(selectedLayer(getState()).frames, ms) });
  setState({ pendingEdits: {} });
  seekTo(ms);
}
