/*
 * Edits that concern a whole document: its layers, their visibility and its duration. An accepted
 * edit records the old state for undo before it replaces anything, mostly through patchDocument.
 * Selection, hidden indexes and time are kept outside the document, so they are adjusted
 * afterwards to fit its new layers.
 */
import { type EffectLayer, effectPoseDefaults } from '#board-kit/effects/effectDocument.ts';
import {
  clampToLayer,
  currentDocument,
  editorStore,
  hiddenLayersOf,
  patchDocument,
  recordUndo,
  seekTo,
} from './editor.ts';

const { getState, setState } = editorStore;

export const maxLayers = 128;

function setHiddenLayers(hidden: readonly number[]) {
  setState(({ hiddenLayers, currentKey }) => ({ hiddenLayers: { ...hiddenLayers, [currentKey]: hidden } }));
}

export function toggleLayerHidden(index: number) {
  const hidden = hiddenLayersOf(getState());
  // Visibility is not part of the document, so no patchDocument call records this step.
  recordUndo();
  setHiddenLayers(hidden.includes(index) ? hidden.filter((other) => other !== index) : [...hidden, index]);
}

/** Adds a picture as the topmost layer, visible for the whole effect. */
export function addImageLayer(name: string, picture: string) {
  const { images, layers, durationMs } = currentDocument(getState());
  let image = `image-${layers.length}`;
  // An id made from the layer count can be taken already, for example after a removal. With
  // "image-3" and "image-3-1" in use, the result is "image-3-1-1".
  while (Object.hasOwn(images, image)) image += '-1';
  const layer: EffectLayer = {
    name,
    image,
    columns: 1,
    rows: 1,
    color: '#ffffff',
    blend: 'normal',
    facingAxes: [],
    base: { ...effectPoseDefaults },
    autoKey: [],
    frames: [{ ms: 0 }, { ms: durationMs }],
  };
  // Comes before the selection changes, so that the undo snapshot still holds the old selection
  // and pending edits.
  patchDocument({ images: { ...images, [image]: picture }, layers: [...layers, layer] });
  setState({ pendingEdits: {}, track: layers.length });
  seekTo(0);
}

/** Removes the selected layer, and its picture if no other layer has it. */
export function removeLayer() {
  const state = getState();
  const { track, ms } = state;
  const document = currentDocument(state);
  // The last layer has to stay, because selectedLayer throws when there is none.
  if (document.layers.length === 1) return;
  const layers = document.layers.filter((_, i) => i !== track);
  const used = new Set(layers.map(({ image }) => image));
  const images = Object.fromEntries(Object.entries(document.images).filter(([id]) => used.has(id)));
  patchDocument({ layers, images });
  // Hidden layers are known by index, so those above the removed one move down: with 1 and 4
  // hidden, removing 3 leaves 1 and 3.
  const hidden = hiddenLayersOf(state).filter((index) => index !== track);
  setHiddenLayers(hidden.map((index) => (index > track ? index - 1 : index)));
  const next = Math.max(0, track - 1);
  setState({ pendingEdits: {}, track: next });
  seekTo(clampToLayer(layers[next], ms));
}

/** Changes the duration and moves all keys in proportion. */
export function commitDuration(value: number) {
  const state = getState();
  const document = currentDocument(state);
  const durationMs = Math.round(value);
  const ratio = durationMs / document.durationMs;
  const layers = document.layers.map((layer) => ({
    ...layer,
    frames: layer.frames.map((frame) => ({ ...frame, ms: Math.round(frame.ms * ratio) })),
  }));
  // Rounding can bring neighbours together: at a fifth of the duration, keys at 10 and 11 both
  // land on 2. Checking before the patch leaves document and undo stack untouched on refusal.
  if (layers.some(({ frames }) => frames.some(({ ms }, i) => ms === frames[i - 1]?.ms))) {
    setState({ message: 'این مدت برای فاصلهٔ بین کیفریم‌ها کوتاه است.' });
    return;
  }
  patchDocument({ durationMs, layers });
  seekTo(Math.round(state.ms * ratio));
  setState({ message: '' });
}
