import { useEffect, useEffectEvent, useRef } from 'react';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { isEmptyPane } from './targets.ts';

/** Travel in pixels that turns a press into a pan. */
const rightPanThreshold = 8;

interface Point {
  x: number;
  y: number;
}

/**
 * Tells right clicks on the empty pane from pans with the right button, and follows the pointer. The browser reports a
 * right click at the press (Linux, macOS) or at the release (Windows).
 */
export function useRightButton(canvas: HTMLElement | null, onPaneMenu: (point: Point) => void) {
  const pointer = useRef<Point>(null);
  const openPaneMenu = useEffectEvent(onPaneMenu);

  useEffect(() => {
    if (!canvas) return;
    let press: { x: number; y: number; isPan: boolean; wasReported: boolean } | null = null;
    /** A pan has ended whose right click is still to be reported. */
    let isClickSwallowed = false;

    const pointOf = ({ clientX, clientY }: MouseEvent) => ({ x: clientX, y: clientY });

    function handlePress(event: PointerEvent) {
      if (event.button !== 2 || !isEmptyPane(event.target)) return;
      press = { ...pointOf(event), isPan: false, wasReported: false };
      isClickSwallowed = false;
      const { closeAddMenu, closeContextMenu } = flowEditorStore.getState();
      closeAddMenu();
      closeContextMenu();
    }

    function handleMove(event: PointerEvent) {
      pointer.current = pointOf(event);
      if (press && Math.hypot(event.clientX - press.x, event.clientY - press.y) >= rightPanThreshold)
        press.isPan = true;
    }

    function handleRelease(event: PointerEvent) {
      if (event.button !== 2 || !press) return;
      const { isPan, wasReported } = press;
      press = null;
      if (wasReported && !isPan) openPaneMenu(pointOf(event));
      isClickSwallowed = isPan && !wasReported;
    }

    function handleContextMenu(event: MouseEvent) {
      event.preventDefault();
      if (!isEmptyPane(event.target)) return;
      if (press) press.wasReported = true;
      else if (isClickSwallowed) isClickSwallowed = false;
      else openPaneMenu(pointOf(event));
    }

    const end = new AbortController();
    const options = { signal: end.signal, capture: true };
    canvas.addEventListener('pointerdown', handlePress, options);
    canvas.addEventListener('contextmenu', handleContextMenu, options);
    window.addEventListener('pointermove', handleMove, options);
    window.addEventListener('pointerup', handleRelease, options);
    return () => end.abort();
  }, [canvas]);

  return pointer;
}
