import type { MouseEvent, PointerEvent, TouchEvent } from 'react';
import { useEffect, useRef } from 'react';

const friendLongPressMs = 480;
/** A finger that moves further than this on either axis is scrolling. */
const mostMovePixels = 10;

/** Event handlers of a link that also reacts to a long press. */
export function useLongPress(onLongPress: (() => void) | undefined) {
  const start = useRef({ x: 0, y: 0 });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hasFired = useRef(false);
  const cancel = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  if (!onLongPress) return {};

  return {
    onPointerDown: (event: PointerEvent) => {
      if (event.pointerType === 'mouse' && event.button !== 0) return;
      start.current = { x: event.clientX, y: event.clientY };
      hasFired.current = false;
      cancel();
      timer.current = setTimeout(() => {
        hasFired.current = true;
        onLongPress();
      }, friendLongPressMs);
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      const { x, y } = start.current;
      if (Math.max(Math.abs(clientX - x), Math.abs(clientY - y)) > mostMovePixels) cancel();
    },
    onPointerUp: cancel,
    onPointerLeave: cancel,
    onPointerCancel: cancel,
    // The release must not count as a tap on the dialog that the long press has opened under the finger.
    onTouchEnd: (event: TouchEvent) => {
      if (hasFired.current) event.preventDefault();
    },
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
    /** The click at the end of a long press must not follow the link. */
    onClick: (event: MouseEvent) => {
      if (hasFired.current) event.preventDefault();
      hasFired.current = false;
    },
  };
}
