/*
 * Lays out the effect editor as a side panel of sections and a workspace with the stage above the
 * timeline in the markup. The components read the shared editor store through selectors, and the
 * stage gets store actions as its callbacks, so a change made there comes back through the store.
 * The root component calls the hooks for keys and playback, which ties them to its lifetime.
 */
import { useShallow } from 'zustand/react/shallow';
import {
  beginEditGesture,
  currentDocument,
  displayedPose,
  editorStore,
  hiddenLayersOf,
  previewPose,
  selectLayer,
  setTool,
} from './document/editor.ts';
import { applyEdit } from './document/keyEdits.ts';
import { EffectsSection } from './panel/EffectsSection.tsx';
import { KeyframeSection } from './panel/KeyframeSection.tsx';
import { LayersSection } from './panel/LayersSection.tsx';
import { EffectStage } from './stage/EffectStage.tsx';
import { GizmoReadout } from './stage/GizmoReadout.tsx';
import { layerTools } from './stage/layerTools.ts';
import { Timeline } from './timeline/Timeline.tsx';
import { useEditor } from './useEditor.ts';
import { useEditorKeys } from './useEditorKeys.ts';
import { usePlayback } from './usePlayback.ts';

/**
 * Reads the store when called, so the stage can ask for the latest time without a subscription to
 * it here.
 */
const currentTime = () => editorStore.getState().ms;

function Stage() {
  const clip = useEditor(currentDocument);
  const tool = useEditor((state) => state.tool);
  // While edits are pending, previewPose builds a new object on each call. The shallow comparison
  // keeps the old reference as long as the values are equal; without it every read would look like
  // a change.
  const preview = useEditor(useShallow(previewPose));
  return (
    <div className="stage">
      <EffectStage
        clip={clip}
        track={useEditor((state) => state.track)}
        playing={useEditor((state) => state.playing)}
        tool={tool}
        time={currentTime}
        previewPose={preview}
        hiddenLayers={useEditor(hiddenLayersOf)}
        select={selectLayer}
        beginEditGesture={beginEditGesture}
        edit={applyEdit}
      />
      <div className="tools" role="toolbar" aria-label="ابزار لایه">
        {layerTools.map((row) => (
          <button
            key={row.tool}
            type="button"
            aria-pressed={row.tool === tool}
            onClick={() => setTool(row.tool)}
          >
            {row.label} <kbd>{row.key}</kbd>
          </button>
        ))}
      </div>
      <Readout />
    </div>
  );
}

/**
 * The shown pose can change with every step of the time. Subscribing to it in this small component
 * keeps the toolbar and the stage from rendering along with it.
 */
function Readout() {
  const pose = useEditor(useShallow(displayedPose));
  const tool = useEditor((state) => state.tool);
  const isFlat = useEditor((state) => currentDocument(state).space === '2d');
  return <GizmoReadout pose={pose} tool={tool} flat={isFlat} />;
}

/** Editor for the effects that the games play; documents are opened from and saved as files. */
export function EffectViewerApp() {
  useEditorKeys();
  usePlayback();
  // Covers both a chosen file being read and a game effect being loaded, the same two states in
  // which undoLast does nothing.
  const isDisabled = useEditor(({ isBusy, loadingKey }) => isBusy || loadingKey !== null);
  return (
    <>
      <aside className="control-panel">
        <header>
          <h1 dir="ltr">Effect Viewer</h1>
        </header>
        <EffectsSection isDisabled={isDisabled} />
        <LayersSection isDisabled={isDisabled} />
        <KeyframeSection isDisabled={isDisabled} />
      </aside>
      <main className="workspace">
        <Stage />
        <Timeline />
      </main>
    </>
  );
}
