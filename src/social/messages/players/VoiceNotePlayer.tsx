/*
 * Shows a voice note: a round play button and a seek bar without a title. State and callbacks come
 * from `useChatMediaPlayback`, which matches the note to the shared player by `url`; a note that
 * is not the current one rests at zero.
 */
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { MediaSeekBar } from './MediaSeekBar.tsx';
import { PlaybackState, playbackLabel } from './PlaybackState.tsx';
import { useChatMediaPlayback } from './useChatMediaPlayback.ts';

interface VoiceNotePlayerProps {
  url: string;
  /** As stated by the sender. */
  durationSec: number;
  isMine: boolean;
}

export function VoiceNotePlayer({ url, durationSec, isMine }: VoiceNotePlayerProps) {
  const playback = useChatMediaPlayback(url, durationSec, { kind: 'voice' });
  // Spreading `playback` gives the bar `progress`, `duration` and `currentTime`. `ringSize` 44
  // equals the button's `size-11`.
  return (
    <div dir="ltr" className="flex items-center gap-2.5">
      <button
        type="button"
        aria-label={playbackLabel(playback)}
        className={joinClasses(
          'press relative grid size-11 shrink-0 place-items-center rounded-full text-white',
          isMine ? 'bg-white/25' : 'bg-[#2878d8]',
        )}
        onPointerDown={sinkWhilePressed}
        onClick={playback.togglePlayback}
      >
        <PlaybackState playback={playback} ringSize={44} ringWidth={3} iconSize={20} />
      </button>
      <MediaSeekBar {...playback} isMine={isMine} onSeek={playback.handleSeek} />
    </div>
  );
}
