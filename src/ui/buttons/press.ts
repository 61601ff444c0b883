import type { PointerEvent } from 'react';

/** A tap shorter than this still shows the surface going down. */
const shortestPressMs = 90;

/**
 * Sinks an element of the class "press" in the very frame of the touch. Browsers apply `:active` to a touch only
 * once they know that it is no scroll, which is too late to feel like a button.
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
