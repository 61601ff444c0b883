import { type MouseEvent, type PointerEvent, type TouchEvent, useEffect, useRef } from 'react';
import { sinkWhilePressed } from '#ui/buttons/press.ts';

const badgeLongPressMs = 450;

interface PressHandlers {
  /** null: there is none, and the browser's own menu may open. */
  onLongPress: (() => void) | null;
  onTap: () => void;
}

/** Handlers of a button that does one thing when tapped and another when held. */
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
    // The release must not count as a tap on what the long press has opened under the finger.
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
