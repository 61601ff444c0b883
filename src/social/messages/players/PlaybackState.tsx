/*
 * Turns the playback state of a message into its button's spoken label and its picture. Both test
 * `isLoading` before `isPlaying`, so label and picture agree even if the two flags are set
 * together.
 */
import { PlayerIcon } from '#ui/pictures/PlayerIcon.tsx';
import { CircularProgress } from './CircularProgress.tsx';
import type { ChatMediaPlayback } from './useChatMediaPlayback.ts';

export function playbackLabel({ bufferPercent, isLoading, isPlaying }: ChatMediaPlayback): string {
  if (isLoading) return `در حال دانلود ${bufferPercent}%`;
  return isPlaying ? 'توقف' : 'پخش';
}

interface PlaybackStateProps {
  playback: ChatMediaPlayback;
  /** Pixels. */
  ringSize: number;
  ringWidth: number;
  iconSize: number;
}

/** What a message's play button shows. */
export function PlaybackState({ playback, ringSize, ringWidth, iconSize }: PlaybackStateProps) {
  // At 0 percent there is no arc to draw yet, so the ring is indeterminate; from the first percent
  // on it shows the real share.
  const { isLoading, isPlaying, bufferPercent } = playback;
  if (!isLoading) return <PlayerIcon name={isPlaying ? 'pause' : 'play'} size={iconSize} />;
  return (
    <>
      <CircularProgress
        percent={bufferPercent}
        size={ringSize}
        strokeWidth={ringWidth}
        indeterminate={bufferPercent <= 0}
      />
      <span className="text-[0.625rem] font-bold">{bufferPercent}%</span>
    </>
  );
}
