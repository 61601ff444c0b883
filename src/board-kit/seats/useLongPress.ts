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
  const isHeld = useRef(false);
  const stop = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);

  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      sinkWhilePressed(event);
      stop();
      isHeld.current = false;
      if (!onLongPress) return;
      timer.current = setTimeout(() => {
        isHeld.current = true;
        onLongPress();
      }, badgeLongPressMs);
    },
    onPointerUp: stop,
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
