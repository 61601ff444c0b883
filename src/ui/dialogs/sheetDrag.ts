import { type PointerEvent, type RefObject, useRef } from 'react';

/** Distance in pixels that a sheet of this height must be dragged down to close. */
function sheetCloseDistance(sheetHeight: number): number {
  return Math.min(140, sheetHeight * 0.28);
}

/**
 * Pointer handlers for a sheet's handle. Dragging sets the element's style directly, without rendering; on release the
 * sheet closes or moves back.
 */
export function useSheetDrag(
  sheet: RefObject<HTMLElement | null>,
  isDraggable: boolean,
  onClose: () => void,
) {
  /** Pointer position at the start and the current offset, in pixels; null when not dragging. */
  const drag = useRef<{ startY: number; offset: number } | null>(null);

  const move = (offset: number, transition: string) => {
    if (!sheet.current) return;
    sheet.current.style.transition = transition;
    sheet.current.style.transform = offset ? `translateY(${offset}px)` : '';
  };

  const end = (event: PointerEvent<HTMLElement>) => {
    if (!drag.current || !sheet.current) return;
    const { offset } = drag.current;
    drag.current = null;
    if (event.currentTarget.hasPointerCapture(event.pointerId)) {
      event.currentTarget.releasePointerCapture(event.pointerId);
    }
    if (offset > sheetCloseDistance(sheet.current.offsetHeight)) onClose();
    else move(0, 'transform 220ms ease');
  };

  if (!isDraggable) return {};
  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      drag.current = { startY: event.clientY, offset: 0 };
      event.currentTarget.setPointerCapture(event.pointerId);
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      if (!drag.current) return;
      drag.current.offset = Math.max(0, event.clientY - drag.current.startY);
      move(drag.current.offset, 'none');
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
