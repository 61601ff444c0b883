import type { PointerEvent } from 'react';

/** The pressed look lasts at least this long. */
const shortestPressMs = 90;

/**
 * Press feedback for elements of the class "press", in the same frame as the touch. Browsers apply `:active` only once
 * they know that the touch is no scroll, which feels late.
 */
export function sinkWhilePressed(event: PointerEvent<HTMLElement>) {
  const element = event.currentTarget;
  const pressedAt = performance.now();
  const press = String(pressedAt);
  const end = new AbortController();
  const release = () => {
    end.abort();
    const shownFor = performance.now() - pressedAt;
    setTimeout(
      () => {
        if (element.dataset.pressed === press) delete element.dataset.pressed;
      },
      Math.max(0, shortestPressMs - shownFor),
    );
  };
  element.dataset.pressed = press;
  window.addEventListener('pointerup', release, { capture: true, signal: end.signal });
  window.addEventListener('pointercancel', release, { capture: true, signal: end.signal });
}
