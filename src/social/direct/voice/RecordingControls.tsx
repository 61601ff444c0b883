/*
 * Shows a voice note being recorded: a button that starts it and a strip with its running time.
 * Both read the recorder's store, and neither ends a recording; the button only hands the press to
 * the recorder, which follows the finger from there.
 */
import { useStore } from 'zustand';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { micIconUrl } from '#ui/pictures/pictures.ts';
import { formatMediaClock } from '#ui/text/format.ts';
import type { VoiceNoteRecorder } from './recorder.ts';

interface VoiceNoteButtonProps {
  recorder: VoiceNoteRecorder;
  /**
   * Blocks only a new recording. One that is running keeps its button enabled.
   */
  disabled: boolean;
}

/** Records as long as it is held. */
export function VoiceNoteButton({ disabled, recorder }: VoiceNoteButtonProps) {
  const recording = useStore(recorder.store, (state) => state.recording);
  // Black tells that letting go now would discard the note.
  const color = recording ? (recording.cancelArmed ? 'black' : 'blue') : 'yellow';
  // touch-none keeps the browser from scrolling during the slide, and a long press must not open
  // the context menu. The negative margin makes up for the growth from 48 to 56.
  return (
    <IconButton3D
      icon={micIconUrl}
      iconAlt="ضبط ویس"
      size={recording ? 56 : 48}
      color={color}
      disabled={disabled && !recording}
      className={`touch-none ${recording ? '-m-1' : ''}`}
      onContextMenu={(event) => event.preventDefault()}
      onPointerDownCapture={(event) => {
        // Touch and the main mouse button both report 0.
        if (disabled || event.button !== 0) return;
        event.preventDefault();
        void recorder.start(event);
      }}
    />
  );
}

/** Takes the place of the text field during a recording. */
export function RecordingStrip({ recorder }: { recorder: VoiceNoteRecorder }) {
  const recording = useStore(recorder.store, (state) => state.recording);
  if (!recording) return null;
  const { cancelArmed, elapsedSec } = recording;
  return (
    <div
      className={`flex h-[52px] min-w-0 flex-1 items-center justify-between rounded-2xl px-4 font-bold text-white transition-colors ${cancelArmed ? 'bg-ember' : 'bg-night/60'}`}
    >
      <span dir="rtl">{cancelArmed ? 'رها کن برای لغو' : '← بکش برای لغو'}</span>
      <span className="flex items-center gap-2">
        <span className="size-3 animate-pulse rounded-full bg-coral" />
        {formatMediaClock(elapsedSec)}
      </span>
    </div>
  );
}
