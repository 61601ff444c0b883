const gap = 8;

export interface MenuPlace {
  left: number;
  top: number;
}

interface Size {
  width: number;
  height: number;
}

/** Below the trigger, or above it when there is room only there; always within the window's side edges. */
export function placeMenu(
  trigger: Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>,
  menu: Size,
  viewport: Size,
  align: 'start' | 'end',
): MenuPlace {
  const wanted = align === 'end' ? trigger.right - menu.width : trigger.left;
  const left = Math.min(Math.max(wanted, gap), viewport.width - menu.width - gap);
  const below = trigger.bottom + gap;
  const above = trigger.top - gap - menu.height;
  const overflows = below + menu.height > viewport.height - gap;
  return { left, top: overflows && above > gap ? above : below };
}
