const keepFromBrowser = (event: TouchEvent) => {
  if (event.cancelable) event.preventDefault();
};

/**
 * Ref callback for elements with their own drag handling. Despite `touch-action: none`, browsers treat the end of a
 * quick drag as a fling and swallow taps during the next moment.
 */
export function ownDrags(element: HTMLElement | null) {
  if (!element) return;
  // React registers touch listeners as passive, which cannot call `preventDefault`.
  element.addEventListener('touchmove', keepFromBrowser, { passive: false });
  return () => element.removeEventListener('touchmove', keepFromBrowser);
}
