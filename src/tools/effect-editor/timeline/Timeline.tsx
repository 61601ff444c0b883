/*
 * Shows the transport buttons, the time slider and the key strip of the selected layer. It holds
 * no state of its own: values come from the editor store through selectors, and input goes back
 * through functions of the editor modules, after which the changed store renders it again.
 */
import {
  currentDocument,
  hasPendingEdits,
  seekTo,
  selectedLayer,
  togglePlayback,
  undoLast,
} from '../document/editor.ts';
import { deleteKey, moveKey } from '../document/keyEdits.ts';
import { Icon } from '../panel/Icon.tsx';
import { useEditor } from '../useEditor.ts';
import { KeyframeTimeline } from './KeyframeTimeline.tsx';

/** Playback, time and the selected layer's keys. */
export function Timeline() {
  // The store compares selected values by identity, so a selector should return the same object as
  // long as nothing in it has changed.
  const { durationMs } = useEditor(currentDocument);
  const { frames } = useEditor(selectedLayer);
  const ms = useEditor((state) => state.ms);
  const playing = useEditor((state) => state.playing);
  const track = useEditor((state) => state.track);
  // Together with `track` this forms the React key of the key strip, so a change of either mounts
  // a new strip and drops a drag that is under way.
  const currentKey = useEditor((state) => state.currentKey);
  const isPending = useEditor(hasPendingEdits);
  // The result is a boolean, so a second undo step on the stack causes no render by itself.
  const canUndo = useEditor(
    ({ isBusy, loadingKey, undoStack }) => !isBusy && !loadingKey && undoStack.length > 0,
  );
  return (
    <section className="timeline" aria-label="تایم‌لاین">
      <div className="transport">
        <button type="button" className="play" onClick={togglePlayback}>
          <Icon name={playing ? 'pause' : 'play'} />
          {playing ? 'مکث' : 'پخش'}
        </button>
        <button type="button" title="Ctrl+Z" disabled={!canUndo} onClick={undoLast}>
          <Icon name="undo" />
          واگرد
        </button>
        <strong>تایم‌لاین</strong>
        {isPending && <span className="pending">تغییر ثبت نشده</span>}
        <span dir="ltr" className="time">
          <b>{ms}</b>
          {` / ${durationMs} ms`}
        </span>
      </div>
      <input
        type="range"
        dir="ltr"
        className="time-slider"
        aria-label="زمان پخش"
        min={0}
        max={durationMs}
        step={1}
        value={ms}
        onChange={(event) => seekTo(event.target.valueAsNumber)}
      />
      <KeyframeTimeline
        key={`${currentKey} ${track}`}
        frames={frames}
        durationMs={durationMs}
        ms={ms}
        seek={seekTo}
        move={moveKey}
        remove={deleteKey}
      />
    </section>
  );
}
