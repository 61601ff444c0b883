import { createStore } from 'zustand/vanilla';
import { bombExplosionEffectJson } from '#board-kit/effects/bombExplosion.ts';
import type {
  EffectDocument,
  EffectKeyframe,
  EffectLayer,
  EffectPose,
} from '#board-kit/effects/effectDocument.ts';
import { evaluateLayerPose } from '#board-kit/effects/layerPose.ts';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import type { LayerTool } from '../stage/layerTools.ts';

/** State before a change. Documents are replaced, never changed in place, so a snapshot copies nothing. */
export interface UndoSnapshot {
  id: string;
  clip: EffectDocument;
  track: number;
  ms: number;
  draft: Partial<EffectPose>;
  hiddenLayers: readonly number[];
}

export interface EffectEditorState {
  /** All documents opened since the page was loaded. */
  documents: Readonly<Record<string, EffectDocument>>;
  /** The same documents as they were last opened or saved. */
  savedDocuments: Readonly<Record<string, EffectDocument>>;
  /** Key of the shown document. */
  currentKey: string;
  /** Key of the game's effect that is being loaded. */
  loadingKey: string | null;
  /** Index of the selected layer. */
  track: number;
  /** Current time of the effect. */
  ms: number;
  playing: boolean;
  /** Edited values of the selected layer that have no key yet; they are lost when the time changes. */
  pendingEdits: Partial<EffectPose>;
  /** Indexes of the layers that the editor does not draw, by document key. */
  hiddenLayers: Readonly<Record<string, readonly number[]>>;
  tool: LayerTool;
  /** Why the last load or file failed. */
  message: string;
  /** A chosen file is being read. */
  isBusy: boolean;
  undoStack: readonly UndoSnapshot[];
  /** A drag in progress, which is one undo step however many changes it makes. */
  gesture: { recorded: boolean } | null;
}

const maxUndoSteps = 100;

export function newEditor(): EffectEditorState {
  const documents = { bomb: parseEffectDocument(bombExplosionEffectJson) };
  return {
    documents,
    savedDocuments: documents,
    currentKey: 'bomb',
    loadingKey: null,
    track: 0,
    ms: 0,
    playing: false,
    pendingEdits: {},
    hiddenLayers: {},
    tool: 'translate',
    message: '',
    isBusy: false,
    undoStack: [],
    gesture: null,
  };
}

export const editorStore = createStore<EffectEditorState>(newEditor);

const { getState, setState } = editorStore;
const noLayers: readonly number[] = [];

export function currentDocument({ documents, currentKey }: EffectEditorState): EffectDocument {
  const document = documents[currentKey];
  if (!document) throw new Error(`No document ${currentKey}`);
  return document;
}

export function selectedLayer(state: EffectEditorState): EffectLayer {
  const layer = currentDocument(state).layers[state.track];
  if (!layer) throw new Error(`No layer ${state.track}`);
  return layer;
}

export const hiddenLayersOf = (state: EffectEditorState) => state.hiddenLayers[state.currentKey] ?? noLayers;

export const hasPendingEdits = ({ pendingEdits }: EffectEditorState) => Object.keys(pendingEdits).length > 0;

export const hasUnsavedWork = (state: EffectEditorState) =>
  hasPendingEdits(state) ||
  Object.entries(state.documents).some(([key, document]) => document !== state.savedDocuments[key]);

export function markSaved(key: string, document: EffectDocument) {
  setState(({ savedDocuments }) => ({ savedDocuments: { ...savedDocuments, [key]: document } }));
}

/** The selected layer's pose with the pending edits; undefined when there are none. */
export const previewPose = (state: EffectEditorState): EffectPose | undefined =>
  hasPendingEdits(state) && !state.playing
    ? { ...evaluateLayerPose(selectedLayer(state), state.ms), ...state.pendingEdits }
    : undefined;

export const displayedPose = (state: EffectEditorState): EffectPose =>
  previewPose(state) ?? evaluateLayerPose(selectedLayer(state), state.ms);

export const frameAtTime = (state: EffectEditorState): EffectKeyframe | undefined =>
  selectedLayer(state).frames.find(({ ms }) => ms === state.ms);

/** Also stops the playback. */
export function seekTo(ms: number) {
  setState((state) => ({
    playing: false,
    ms,
    pendingEdits: ms === state.ms ? state.pendingEdits : {},
  }));
}

export function togglePlayback() {
  setState(({ playing }) => ({ playing: !playing, pendingEdits: {} }));
}

export function setTool(tool: LayerTool) {
  setState({ playing: false, tool });
}

export function clampToLayer(layer: EffectLayer | undefined, ms: number): number {
  const first = layer?.frames[0]?.ms ?? 0;
  const last = layer?.frames.at(-1)?.ms ?? first;
  return Math.min(last, Math.max(first, ms));
}

export function selectLayer(track: number) {
  const state = getState();
  seekTo(clampToLayer(currentDocument(state).layers[track], state.ms));
  if (track !== state.track) setState({ track, pendingEdits: {} });
}

export function openEffect(key: string) {
  setState({ currentKey: key, track: 0, ms: 0, playing: false, pendingEdits: {}, message: '' });
}

export function addDocument(key: string, document: EffectDocument) {
  setState(({ documents }) => ({ documents: { ...documents, [key]: document } }));
  markSaved(key, document);
  openEffect(key);
}

export function beginEditGesture() {
  setState({ gesture: { recorded: false } });
}

export function endEditGesture() {
  if (getState().gesture) setState({ gesture: null });
}

export function recordUndo() {
  const state = getState();
  if (state.gesture?.recorded) return;
  const { currentKey, track, ms, pendingEdits, undoStack } = state;
  const snapshot: UndoSnapshot = {
    id: currentKey,
    clip: currentDocument(state),
    track,
    ms,
    draft: pendingEdits,
    hiddenLayers: hiddenLayersOf(state),
  };
  setState({
    gesture: state.gesture && { recorded: true },
    undoStack: [...undoStack, snapshot].slice(-maxUndoSteps),
  });
}

export function undoLast() {
  const { isBusy, loadingKey, gesture, undoStack, documents, hiddenLayers } = getState();
  const snapshot = undoStack.at(-1);
  if (isBusy || loadingKey || gesture || !snapshot) return;
  const { id, clip, track, ms, draft } = snapshot;
  setState({
    documents: { ...documents, [id]: clip },
    hiddenLayers: { ...hiddenLayers, [id]: snapshot.hiddenLayers },
    currentKey: id,
    track,
    ms,
    playing: false,
    pendingEdits: draft,
    message: '',
    undoStack: undoStack.slice(0, -1),
  });
}

export function patchDocument(fields: Partial<EffectDocument>) {
  recordUndo();
  setState((state) => ({
    documents: { ...state.documents, [state.currentKey]: { ...currentDocument(state), ...fields } },
  }));
}

/** Changes the selected layer. */
export function patchLayer(fields: Partial<EffectLayer>) {
  const state = getState();
  const layers = currentDocument(state).layers.map((layer, i) =>
    i === state.track ? { ...layer, ...fields } : layer,
  );
  patchDocument({ layers });
}
