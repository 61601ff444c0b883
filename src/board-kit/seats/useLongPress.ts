import { type MouseEvent, type PointerEvent, type TouchEvent, useEffect, useRef } from 'react';
import { sinkWhilePressed } from '#ui/buttons/press.ts';

const badgeLongPressMs = 450;

interface PressHandlers {
  /** Null without an action for a long press; the browser's own menu may then open. */
  onLongPress: (() => void) | null;
  onTap: () => void;
}

/** Event handlers for a button with different actions for a tap and a long press. */
export function useLongPress({ onLongPress, onTap }: PressHandlers) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const pressedAt = useRef(Number.POSITIVE_INFINITY);
  const isHeld = useRef(false);
  const stop = () => {
    clearTimeout(timer.current);
    pressedAt.current = Number.POSITIVE_INFINITY;
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const hold = () => {
    if (!onLongPress) return;
    isHeld.current = true;
    onLongPress();
  };

  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      sinkWhilePressed(event);
      stop();
      isHeld.current = false;
      pressedAt.current = event.timeStamp;
      timer.current = setTimeout(hold, badgeLongPressMs);
    },
    onPointerUp: ({ timeStamp }: PointerEvent) => {
      // On a busy phone the timer may be late.
      if (!isHeld.current && timeStamp - pressedAt.current >= badgeLongPressMs) hold();
      stop();
    },
    onPointerLeave: stop,
    onPointerCancel: stop,
    // The release must not count as a tap on the menu that the long press has opened under the finger.
    onTouchEnd: (event: TouchEvent) => {
      if (isHeld.current) event.preventDefault();
    },
    onContextMenu: (event: MouseEvent) => {
      if (onLongPress) event.preventDefault();
    },
    onClick: () => {
      if (!isHeld.current) onTap();
      isHeld.current = false;
    },
  };
}
