import { type RefObject, useEffect, useRef } from 'react';

/**
 * Cancels the touches of an element that a dialog covers: a player who then lifts his finger from a held piece does not
 * want to play it.
 */
export function useTouchesEndBelow(isCovered: boolean, element: RefObject<HTMLElement | null>) {
  /** Touched elements by pointer. */
  const touched = useRef(new Map<number, EventTarget>());

  useEffect(() => {
    const end = new AbortController();
    const options = { capture: true, signal: end.signal };
    const press = ({ pointerId, target }: PointerEvent) => target && touched.current.set(pointerId, target);
    const release = ({ pointerId }: PointerEvent) => touched.current.delete(pointerId);
    element.current?.addEventListener('pointerdown', press, options);
    window.addEventListener('pointerup', release, options);
    window.addEventListener('pointercancel', release, options);
    return () => end.abort();
  }, [element]);

  useEffect(() => {
    if (!isCovered) return;
    for (const [pointerId, target] of [...touched.current]) {
      target.dispatchEvent(new PointerEvent('pointercancel', { pointerId, bubbles: true }));
    }
  }, [isCovered]);
}
