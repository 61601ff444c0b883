/*
 * Draws a seek bar with the elapsed and total time below it and, when `labelAbove` is set, one
 * truncated line above. It keeps no state: `seekSlider` supplies the bar's attributes and
 * handlers, and a chosen position leaves through `onSeek`.
 */
import { seekSlider } from '#ui/fields/seekSlider.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { formatMediaClock } from '#ui/text/format.ts';

interface MediaSeekBarProps {
  /** 0 to 100. */
  progress: number;
  /** Seconds. */
  duration: number;
  currentTime: number;
  isMine: boolean;
  onSeek: (seconds: number) => void;
  labelAbove?: string;
}

export function MediaSeekBar({
  progress,
  duration,
  currentTime,
  isMine,
  onSeek,
  labelAbove,
}: MediaSeekBarProps) {
  // The fill is shifted by `progress - 100` percent of its own width: at 25 it sits 75% to the
  // left, at 100 it is not shifted.
  return (
    <div className="flex min-w-0 flex-1 flex-col">
      {labelAbove && (
        <p dir="auto" title={labelAbove} className="truncate text-right text-[0.8125rem] leading-5 font-bold">
          {labelAbove}
        </p>
      )}
      <div
        {...seekSlider({ currentTime, duration, onSeek })}
        className={joinClasses('media-seek-bar', isMine && 'is-mine')}
      >
        <span className="media-seek-track">
          <span className="media-seek-fill" style={{ transform: `translateX(${progress - 100}%)` }} />
        </span>
      </div>
      <p className="text-[0.6875rem] leading-4 font-bold opacity-80">
        {formatMediaClock(currentTime)} / {formatMediaClock(duration)}
      </p>
    </div>
  );
}
