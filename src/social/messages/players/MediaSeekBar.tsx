import type { KeyboardEvent, PointerEvent } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { ownDrags } from '#ui/motion/ownDrags.ts';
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

const keySteps: Partial<Record<string, number>> = { ArrowRight: 5, ArrowLeft: -5 };

export function MediaSeekBar({
  progress,
  duration,
  currentTime,
  isMine,
  onSeek,
  labelAbove,
}: MediaSeekBarProps) {
  const seek = (event: PointerEvent<HTMLElement>) => {
    event.stopPropagation();
    const bar = event.currentTarget.getBoundingClientRect();
    if (duration <= 0 || bar.width <= 0) return;
    onSeek(Math.min(1, Math.max(0, (event.clientX - bar.left) / bar.width)) * duration);
  };
  const seekByKey = (event: KeyboardEvent) => {
    const step = keySteps[event.key];
    if (!step || duration <= 0) return;
    event.preventDefault();
    onSeek(Math.min(duration, Math.max(0, currentTime + step)));
  };
  return (
    <div className="flex min-w-0 flex-1 flex-col">
      {labelAbove && (
        <p dir="auto" title={labelAbove} className="truncate text-right text-[0.8125rem] leading-5 font-bold">
          {labelAbove}
        </p>
      )}
      <div
        ref={ownDrags}
        role="slider"
        tabIndex={0}
        aria-label="پیشرفت پخش"
        aria-valuemin={0}
        aria-valuemax={duration}
        aria-valuenow={Math.round(currentTime)}
        className={joinClasses('media-seek-bar', isMine && 'is-mine')}
        onPointerDown={(event) => {
          event.currentTarget.setPointerCapture(event.pointerId);
          seek(event);
        }}
        onPointerMove={(event) => {
          if (event.buttons === 1) seek(event);
        }}
        onKeyDown={seekByKey}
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
