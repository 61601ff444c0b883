/*
 * Shows a row of controls for each pose property, with buttons that key or clear the whole frame.
 * The rows display the pose including pending edits, and both the number field and the slider send
 * changes to applyEdit. That function decides between a key and a pending edit from the layer's
 * autoKey list, which the row's checkbox changes.
 */
import type { CSSProperties } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { frameHasValues } from '#board-kit/effects/editKeys.ts';
import {
  beginEditGesture,
  currentDocument,
  displayedPose,
  editorStore,
  frameAtTime,
  patchLayer,
  seekTo,
  selectedLayer,
} from '../document/editor.ts';
import { applyEdit, deleteKey, setKeyframe, toggleKey } from '../document/keyEdits.ts';
import { useEditor } from '../useEditor.ts';
import { type EffectChannel, effectChannels, isSpatial } from './effectChannels.ts';
import { PropertyNumberField } from './PropertyNumberField.tsx';

const pause = () => seekTo(editorStore.getState().ms);

function PropertyRow({ channel }: { channel: EffectChannel }) {
  // A low of 0 is also the lower limit for typing, so size, scale and opacity can't be typed
  // negative, while position and rotation can go beyond the slider. Opacity alone has an upper
  // limit for typing, 1.
  const { key, label, low, high, step } = channel;
  const value = useEditor((state) => displayedPose(state)[key]);
  const hasKey = useEditor((state) => frameAtTime(state)?.[key] !== undefined);
  const { autoKey } = useEditor(selectedLayer);
  const isAutomatic = autoKey.includes(key);
  // The slider's range stretches to include a value typed outside it. An x of 5 with a range of -3
  // to 3 gives -3 to 5, so the thumb sits at the end and the browser doesn't clamp the value to 3.
  const least = Math.min(low, value);
  const most = Math.max(high, value);
  // Share of the track to the left of the thumb, for the stylesheet. An x of 1.5 between -3 and 3
  // gives 100 * 4.5 / 6, or 75%.
  const sliderStyle: CSSProperties & Record<'--filled', string> = {
    '--filled': `${(100 * (value - least)) / (most - least)}%`,
  };
  return (
    <div className="property">
      <PropertyNumberField
        title={label}
        value={value}
        min={low === 0 ? 0 : undefined}
        max={key === 'opacity' ? 1 : undefined}
        step={step}
        pause={pause}
        commit={(typed) => applyEdit({ [key]: typed })}
      />
      <button
        type="button"
        className="key-toggle"
        aria-label={`کیفریم ${label}`}
        title={`${hasKey ? 'برداشتن' : 'افزودن'} کیفریم ${label}`}
        aria-pressed={hasKey}
        onClick={() => toggleKey(key)}
      >
        {hasKey ? '◆' : '◇'}
      </button>
      <input
        type="checkbox"
        title={`ثبت خودکار ${label}`}
        aria-label={`ثبت خودکار ${label}`}
        checked={isAutomatic}
        onChange={() =>
          patchLayer({ autoKey: isAutomatic ? autoKey.filter((other) => other !== key) : [...autoKey, key] })
        }
      />
      <input
        type="range"
        dir="ltr"
        aria-label={`نوار ${label}`}
        min={least}
        max={most}
        step={step}
        value={value}
        style={sliderStyle}
        onPointerDown={() => {
          // Pausing and opening the gesture happen once, at the press, before the stream of
          // onChange edits that a drag sends.
          pause();
          beginEditGesture();
        }}
        onChange={(event) => applyEdit({ [key]: event.target.valueAsNumber })}
      />
    </div>
  );
}

/** The selected layer's properties at the current time. */
export function KeyframeSection({ isDisabled }: { isDisabled: boolean }) {
  // A flat effect has no depth, so the rows for z, rotationX and rotationY are left out.
  const isFlat = useEditor((state) => currentDocument(state).space === '2d');
  // The shallow comparison avoids a render when the frame is a new object with the same values.
  // The frame is needed just to disable the delete button where there is no key.
  const frame = useEditor(useShallow(frameAtTime));
  return (
    <fieldset className="section" disabled={isDisabled}>
      <legend>کیفریم لایه</legend>
      <p className="hint">
        لوزی روشن یعنی این ویژگی در زمان فعلی کیفریم دارد. برای افزودن یا برداشتن کیفریم روی لوزی بزن. تیک
        کناری ثبت خودکار را فعال می‌کند.
      </p>
      {effectChannels.map(
        (channel) => !(isFlat && isSpatial(channel)) && <PropertyRow key={channel.key} channel={channel} />,
      )}
      <div className="actions">
        <button type="button" className="primary" onClick={setKeyframe}>
          ثبت کیفریم
        </button>
        <button
          type="button"
          disabled={!frame || !frameHasValues(frame)}
          onClick={() => deleteKey(editorStore.getState().ms)}
        >
          حذف کیفریم
        </button>
      </div>
    </fieldset>
  );
}
