const keepFromBrowser = (event: TouchEvent) => {
  if (event.cancelable) event.preventDefault();
};

/**
 * The `ref` of what is dragged by the page itself. Browsers take the end of a quick drag for a fling, in spite of
 * `touch-action: none`, and swallow the taps of the next moment: the button under a slider, the cell beside a wall.
 */
export function ownDrags(element: HTMLElement | null) {
  if (!element) return;
  // React's own listeners may not keep a touch from the browser.
  element.addEventListener('touchmove', keepFromBrowser, { passive: false });
  return () => element.removeEventListener('touchmove', keepFromBrowser);
}
