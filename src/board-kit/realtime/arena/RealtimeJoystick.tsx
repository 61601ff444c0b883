/*
 * Turns one finger's position on a round pad into a stick value and reports it through `onChange`.
 * A press claims the pad for its pointer, moves update the value, and the end of that pointer
 * centres the knob. The knob is moved directly through its ref, so steering causes no render here.
 */
import { type CSSProperties, type PointerEvent, useRef } from 'react';

export interface StickValue {
  x: number;
  /** Downwards. */
  y: number;
}

const centred: StickValue = { x: 0, y: 0 };

interface RealtimeJoystickProps {
  onChange: (value: StickValue) => void;
  /** Diameter in pixels. */
  size?: number;
  label: string;
  className?: string;
  style?: CSSProperties;
}

/** A round pad with a knob that follows the first finger on it; the value's length is at most 1. */
export function RealtimeJoystick({
  onChange,
  size = 132,
  label,
  className = '',
  style,
}: RealtimeJoystickProps) {
  const knob = useRef<HTMLDivElement>(null);
  // Id of the pointer that holds the pad, or null when it is free.
  const pointer = useRef<number | null>(null);

  const put = (value: StickValue) => {
    const radius = size / 2;
    if (knob.current)
      knob.current.style.transform = `translate3d(${value.x * radius}px, ${value.y * radius}px, 0)`;
    onChange(value);
  };
  const follow = (event: PointerEvent<HTMLFieldSetElement>) => {
    if (event.pointerId !== pointer.current) return;
    const box = event.currentTarget.getBoundingClientRect();
    const x = (event.clientX - box.left - box.width / 2) / (size / 2);
    const y = (event.clientY - box.top - box.height / 2) / (size / 2);
    // Shortens only values outside the circle. With size 132, a finger 99 px right of the centre
    // gives 1.5 and is cut to 1, while 33 px stays 0.5.
    const length = Math.max(1, Math.hypot(x, y));
    put({ x: x / length, y: y / length });
  };
  const start = (event: PointerEvent<HTMLFieldSetElement>) => {
    event.stopPropagation();
    if (pointer.current !== null) return;
    pointer.current = event.pointerId;
    // Keeps the moves coming when the finger slides off the pad.
    event.currentTarget.setPointerCapture(event.pointerId);
    follow(event);
  };
  const end = (event: PointerEvent<HTMLFieldSetElement>) => {
    // Releasing a finger also ends its capture, so this can run twice; the second call finds no
    // pointer and reports nothing.
    if (event.pointerId !== pointer.current) return;
    pointer.current = null;
    put(centred);
  };

  return (
    <fieldset
      aria-label={label}
      className={`touch-none select-none rounded-full border border-white/35 bg-white/15 shadow-[inset_0_0_24px_#ffffff22,0_4px_16px_#0004] ${className}`}
      style={{ width: size, height: size, ...style }}
      onPointerDown={start}
      onPointerMove={follow}
      onPointerUp={end}
      onPointerCancel={end}
      onLostPointerCapture={end}
    >
      <div className="flex size-full items-center justify-center">
        <div
          ref={knob}
          className="size-[42%] rounded-full bg-linear-to-b from-white to-[#c9d6e2] shadow-[0_3px_10px_#0006] will-change-transform"
        />
      </div>
    </fieldset>
  );
}
