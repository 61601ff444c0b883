/*
 * Shows a music message: a cover button that plays or pauses, beside a seek bar titled with the
 * file name. `useChatMediaPlayback` ties both to the one chat player, so button, ring and bar read
 * the same snapshot, and taps and seeks go back through its callbacks.
 */
import { getThumbnailUrl } from '#core/hostMedia.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { MediaSeekBar } from './MediaSeekBar.tsx';
import { PlaybackState, playbackLabel } from './PlaybackState.tsx';
import { useChatMediaPlayback } from './useChatMediaPlayback.ts';

interface MusicMessagePlayerProps {
  url: string;
  /** As stated by the sender. */
  durationSec: number;
  fileName: string;
  coverUrl?: string;
  isMine: boolean;
}

export function MusicMessagePlayer({
  url,
  durationSec,
  fileName,
  coverUrl,
  isMine,
}: MusicMessagePlayerProps) {
  // `durationSec` is what the bar shows until the player reports a duration above zero.
  const playback = useChatMediaPlayback(url, durationSec, { kind: 'music', coverUrl });
  // The cover and its dark veil are absolute, so the icon layer has to be `relative` and come last
  // to be painted above them. `ringSize` 56 equals the button's `size-14`.
  return (
    <div dir="ltr" className="flex items-center gap-2.5">
      <button
        type="button"
        aria-label={playbackLabel(playback)}
        className={joinClasses(
          'press relative grid size-14 shrink-0 place-items-center overflow-hidden rounded-2xl bg-linear-to-br text-white',
          isMine ? 'from-violet-500 to-blue-500' : 'from-slate-400 to-slate-600',
        )}
        onPointerDown={sinkWhilePressed}
        onClick={playback.togglePlayback}
      >
        {coverUrl && (
          <HostMediaImage
            src={getThumbnailUrl(coverUrl, 160, 160, 60)}
            className="absolute inset-0 size-full object-cover"
          />
        )}
        <span className="absolute inset-0 bg-black/30" />
        <span className="relative grid size-full place-items-center">
          <PlaybackState playback={playback} ringSize={56} ringWidth={3.5} iconSize={22} />
        </span>
      </button>
      <MediaSeekBar {...playback} isMine={isMine} onSeek={playback.handleSeek} labelAbove={fileName} />
    </div>
  );
}
