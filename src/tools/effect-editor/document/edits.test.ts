/*
 * Runs the edit functions against the real editor store and checks the documents, selection,
 * hidden layers and undo steps that result. A random walk mixes many edits and then takes them all
 * back, comparing each state with one recorded on the way; the smaller tests pin single rules with
 * fixed values. All tests share one store, so it is reset before each of them. The helpers read
 * the store when called and therefore see the latest edit.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { effectPoseProperties } from '#board-kit/effects/effectDocument.ts';
import { evaluateLayerPose } from '#board-kit/effects/layerPose.ts';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import { createRandom } from '#rules/random.ts';
import { addImageLayer, commitDuration, removeLayer, toggleLayerHidden } from './documentEdits.ts';
import {
  addDocument,
  beginEditGesture,
  currentDocument,
  editorStore,
  endEditGesture,
  hasUnsavedWork,
  hiddenLayersOf,
  markSaved,
  newEditor,
  patchDocument,
  patchLayer,
  seekTo,
  selectedLayer,
  selectLayer,
  togglePlayback,
  undoLast,
} from './editor.ts';
import { applyEdit, deleteKey, moveKey, setKeyframe, toggleKey } from './keyEdits.ts';

const { getState, setState } = editorStore;
const document = () => currentDocument(getState());
const layer = () => selectedLayer(getState());
const picture = 'data:image/png;base64,AAAA';

// With true the new state replaces the old one instead of being merged into it.
beforeEach(() => setState(newEditor(), true));

test.each([1, 2, 3, 4])('undo restores every document of random walk %i, and all are valid files', (seed) => {
  const random = createRandom(seed);
  const below = (count: number) => Math.floor(random() * count);
  // below excludes its bound, so the added 1 lets the very end of the effect be drawn too.
  const anyTime = () => below(document().durationMs + 1);
  const anyProperty = () => effectPoseProperties[below(effectPoseProperties.length)]!;
  const anyKey = () => layer().frames[below(layer().frames.length)]!.ms;
  const edits = [
    () => applyEdit({ [anyProperty()]: random() * 6 - 3 }),
    () => patchLayer({ autoKey: effectPoseProperties.filter(() => random() < 0.5) }),
    () => moveKey(anyKey(), anyTime()),
    () => deleteKey(anyKey()),
    () => toggleKey(anyProperty()),
    () => commitDuration(1 + below(5000)),
    () => addImageLayer('picture', picture),
    () => toggleLayerHidden(below(document().layers.length)),
    () => patchDocument({ space: random() < 0.5 ? '2d' : '3d' }),
    setKeyframe,
    removeLayer,
  ];
  const start = document();
  const history: [text: string, hidden: readonly number[]][] = [];
  // Counts recorded undo steps, not attempts, since some edits change nothing, such as removing
  // the only layer. Ninety stays under the limit of 100 steps, so the first snapshot is still
  // there at the end.
  while (history.length < 90) {
    seekTo(anyTime());
    if (random() < 0.2) selectLayer(below(document().layers.length));
    // Taken after the seek and the selection, which record no undo step, so it is the state right
    // before the edit.
    const before: (typeof history)[number] = [JSON.stringify(document()), hiddenLayersOf(getState())];
    edits[below(edits.length)]?.();
    // A document written out and parsed again must be equal, which means that every edit leaves a
    // file the parser accepts.
    expect(parseEffectDocument(JSON.stringify(document()))).toEqual(document());
    if (getState().undoStack.length > history.length) history.push(before);
  }
  // The newest state comes first, as undo takes snapshots from the end of the stack.
  for (const [text, hidden] of history.reverse()) {
    undoLast();
    expect(JSON.stringify(document())).toBe(text);
    expect(hiddenLayersOf(getState())).toEqual(hidden);
  }
  // Compares identity, not content: snapshots hold the documents themselves, and hasUnsavedWork
  // relies on getting the same object back.
  expect(document()).toBe(start);
});

describe('undo', () => {
  test('a drag is one step, and cannot be undone before it ends', () => {
    beginEditGesture();
    // The first change records a snapshot and marks the gesture; the other 39 find it marked and
    // add none. The undo that follows is ignored while the gesture is open.
    for (let x = 1; x <= 40; x += 1) applyEdit({ x });
    undoLast();
    expect(getState().pendingEdits).toEqual({ x: 40 });
    endEditGesture();
    undoLast();
    expect(getState()).toMatchObject({ pendingEdits: {}, undoStack: [] });
  });

  test('keeps the last 100 steps', () => {
    for (let size = 1; size <= 101; size += 1) commitDuration(2000 + size);
    // The snapshot with the original duration is the one pushed out by the 101st edit. A hundred
    // undos lead back to 2001, and the last finds an empty stack.
    for (let step = 0; step < 101; step += 1) undoLast();
    expect(document().durationMs).toBe(2001);
  });
});

test('what was changed is unsaved until it is taken back or downloaded', () => {
  const isUnsaved = () => hasUnsavedWork(getState());
  expect(isUnsaved()).toBe(false);
  applyEdit({ x: 1 });
  expect(isUnsaved()).toBe(true);
  undoLast();
  expect(isUnsaved()).toBe(false);
  patchDocument({ space: '2d' });
  // Marks only the new key as saved. The changed bomb document still differs from its own saved
  // version, so there is unsaved work left.
  addDocument('imported-1', document());
  expect(isUnsaved()).toBe(true);
  markSaved('bomb', getState().documents.bomb!);
  expect(isUnsaved()).toBe(false);
});

describe('edits of the pose', () => {
  test('stay pending without an automatic key, and are lost when the time changes', () => {
    const { frames } = layer();
    seekTo(400);
    applyEdit({ x: 1 });
    // The very same array shows that a pending edit leaves the document alone.
    expect(layer().frames).toBe(frames);
    seekTo(401);
    expect(getState().pendingEdits).toEqual({});
    seekTo(400);
    applyEdit({ x: 1 });
    setKeyframe();
    expect(evaluateLayerPose(layer(), 400).x).toBe(1);
    // A key set by hand holds the whole pose; the one extra entry is its ms.
    expect(Object.keys(layer().frames.at(-1)!)).toHaveLength(effectPoseProperties.length + 1);
  });

  test('set a key when the property has automatic keys; an equal value changes nothing', () => {
    patchLayer({ autoKey: ['size'] });
    seekTo(200);
    // One edit is split here: size has automatic keys and goes into the layer, while opacity waits
    // among the pending edits.
    applyEdit({ size: 3, opacity: 0.5 });
    expect(layer().frames).toContainEqual({ ms: 200, size: 3 });
    expect(getState().pendingEdits).toEqual({ opacity: 0.5 });
    const { undoStack } = getState();
    // So small a difference counts as equal. The unchanged undo array proves that not even an
    // empty step was recorded.
    applyEdit({ size: 3.0000001 });
    expect(getState().undoStack).toBe(undoStack);
  });

  test('stop the playback', () => {
    togglePlayback();
    applyEdit({ x: 1 });
    expect(getState().playing).toBe(false);
  });
});

test('a moved key takes its values along; the first frame keeps the layer visible', () => {
  const [first, second] = layer().frames;
  moveKey(0, 50);
  // The key from 0 now stands at 50 with its values, and an empty frame fills its place at 0. The
  // current time follows the moved key.
  expect(layer().frames.slice(0, 3)).toEqual([{ ms: 0 }, { ...first, ms: 50 }, second]);
  expect(getState().ms).toBe(50);
});

test('a duration in which two keys would meet is refused', () => {
  patchLayer({ frames: [{ ms: 10, x: 1 }, { ms: 11 }] });
  const before = document();
  commitDuration(400);
  expect(document()).toBe(before);
  expect(getState().message).toContain('کوتاه است');
});

test('removing a layer selects the one before it, and other layers stay hidden', () => {
  // Layer 3 is removed below, so hidden index 1 stays, 4 becomes 3, and the selection falls on
  // layer 2.
  for (const index of [1, 4]) toggleLayerHidden(index);
  selectLayer(3);
  const { name } = document().layers[2]!;
  removeLayer();
  expect(layer().name).toBe(name);
  expect(hiddenLayersOf(getState())).toEqual([1, 3]);
});

test('a new picture never replaces another', () => {
  // Three layers make "image-3" the first id to be tried. Both it and "image-3-1" are taken, so
  // the suffix is added twice.
  const layers = document().layers.slice(0, 3);
  patchDocument({ layers, images: { ...document().images, 'image-3': picture, 'image-3-1': picture } });
  addImageLayer('new', picture);
  expect(layer().image).toBe('image-3-1-1');
});
