import { type PointerEvent, type RefObject, useRef } from 'react';

/** How far down, in pixels, a sheet of this height must be dragged to close. */
function sheetCloseDistance(sheetHeight: number): number {
  return Math.min(140, sheetHeight * 0.28);
}

/**
 * Pointer handlers of a sheet's handle. The sheet follows the finger by its style alone, so that a drag costs no
 * drawing of its content; released, it closes or eases back.
 */
export function useSheetDrag(
  sheet: RefObject<HTMLElement | null>,
  isDraggable: boolean,
  onClose: () => void,
) {
  /** Where the finger went down and how far below it is now; null while nothing is dragged. */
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
