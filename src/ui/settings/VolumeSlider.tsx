/*
 * Renders a percentage slider that is operated by dragging, by keys or by a button on either side.
 * Each input is turned into a percentage, passes through `change` and reaches the parent, which
 * returns it as `value`. Keys and buttons commit immediately, whereas a drag commits when the
 * pointer capture ends. Horizontal positions and arrow keys are read according to the writing
 * direction of the track.
 */
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef } from 'react';
import { ownDrags } from '../motion/ownDrags.ts';
import { AssetImage } from '../pictures/AssetImage.tsx';
import { muteIconUrl } from '../pictures/pictures.ts';
import { StepButton } from './StepButton.tsx';
import {
  clampPercent,
  percentAfterKey,
  percentAt,
  stepPercent,
  type WritingDirection,
} from './sliderValue.ts';

interface VolumeSliderProps {
  id: string;
  label: string;
  /** 0 to 100. */
  value: number;
  showMuteIcon?: boolean;
  /** Called continuously during a drag. */
  onChange: (value: number) => void;
  /** Called once at the end of a drag or a step. */
  onCommit?: (value: number) => void;
}

/**
 * Uses the computed style, so a direction inherited from an ancestor counts as well.
 */
const directionOf = (element: Element): WritingDirection =>
  getComputedStyle(element).direction === 'ltr' ? 'ltr' : 'rtl';

export function VolumeSlider({ id, label, value, showMuteIcon, onChange, onCommit }: VolumeSliderProps) {
  /** May be ahead of `value` when a drag is faster than rendering. */
  const latest = useRef(value);
  // Takes over values set from outside, such as a reset draft, before the browser paints.
  useLayoutEffect(() => {
    latest.current = value;
  }, [value]);
  // A ref, because the next pointer event must see the change at once and nothing on screen
  // depends on it.
  const isDragging = useRef(false);

  const change = (next: number) => {
    latest.current = clampPercent(next);
    onChange(latest.current);
  };
  const stepTo = (next: number) => {
    change(next);
    // Commits the clamped number from the ref, not `next`, which may lie outside 0 to 100.
    onCommit?.(latest.current);
  };
  const follow = (event: PointerEvent<HTMLElement>) => {
    event.stopPropagation();
    const track = event.currentTarget;
    const next = percentAt(event.clientX, track.getBoundingClientRect(), directionOf(track));
    // A track without a width gives null, and the value then stays as it is.
    if (next !== null) change(next);
  };
  const endDrag = () => {
    if (!isDragging.current) return;
    // Cleared before the commit, so that one drag commits once.
    isDragging.current = false;
    onCommit?.(latest.current);
  };

  return (
    <div>
      <p id={`${id}-label`} className="mb-1.5 flex min-h-6 items-center gap-2 font-extrabold">
        {label}
        {showMuteIcon && value === 0 && (
          <span className="grid size-6 place-items-center rounded-full bg-ember">
            <AssetImage src={muteIconUrl} alt="قطع صدا" className="size-4" />
          </span>
        )}
      </p>
      <div className="flex items-center gap-2">
        <StepButton
          text="−"
          description={`کم کردن ${label}`}
          onClick={() => stepTo(stepPercent(latest.current, -1))}
        />
        <div
          ref={ownDrags}
          id={id}
          role="slider"
          tabIndex={0}
          aria-labelledby={`${id}-label`}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={value}
          aria-valuetext={`${value} درصد`}
          className="volume-track"
          onPointerDown={(event) => {
            isDragging.current = true;
            // Keeps moves coming to the track after the finger has left it. Release and
            // cancellation both end the capture, so onLostPointerCapture covers each way a drag
            // can stop.
            event.currentTarget.setPointerCapture(event.pointerId);
            // A tap without any movement already sets the value.
            follow(event);
          }}
          onPointerMove={(event) => {
            if (isDragging.current) follow(event);
          }}
          onLostPointerCapture={endDrag}
          onKeyDown={(event: KeyboardEvent<HTMLElement>) => {
            const next = percentAfterKey(event.key, value, directionOf(event.currentTarget));
            if (next === null) return;
            // Keeps the arrow, Home and End keys from scrolling the page as well; keys without a
            // function, such as Tab, have returned above.
            event.preventDefault();
            stepTo(next);
          }}
        >
          <span className="volume-groove">
            <span className="volume-fill" style={{ width: `${value}%` }} />
            <span className="volume-value">{value}٪</span>
          </span>
        </div>
        <StepButton
          text="+"
          description={`زیاد کردن ${label}`}
          onClick={() => stepTo(stepPercent(latest.current, 1))}
        />
      </div>
    </div>
  );
}
