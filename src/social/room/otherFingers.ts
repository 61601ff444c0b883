/** A browser that does send a click of its own does so within this time. */
const ownClickMs = 700;

/** A finger that moves further is not tapping, as browsers see it. */
const mostTapPixels = 15;

/** The button below the finger, or what else is there; null for a disabled button. */
function findTapped({ clientX, clientY }: PointerEvent): Element | null {
  const touched = document.elementFromPoint(clientX, clientY);
  const button = touched?.closest('button');
  return button?.disabled ? null : (button ?? touched);
}

/**
 * While one finger holds the screen, browsers send no click for the taps of others. This sends it, so that a player can
 * talk and play at the same time.
 */
export function clickForOtherFingers(signal: AbortSignal) {
  const pressed = new Map<number, { tapped: Element; x: number; y: number }>();
  let latest: { tapped: Element; at: number } | null = null;

  window.addEventListener(
    'pointerdown',
    (event) => {
      const { clientX: x, clientY: y, isPrimary, pointerId } = event;
      const tapped = isPrimary ? null : findTapped(event);
      if (tapped) pressed.set(pointerId, { tapped, x, y });
    },
    { capture: true, signal },
  );
  window.addEventListener('pointercancel', ({ pointerId }) => pressed.delete(pointerId), { signal });
  window.addEventListener(
    'pointerup',
    (event) => {
      const { clientX, clientY, pointerId } = event;
      const press = pressed.get(pointerId);
      pressed.delete(pointerId);
      if (!press || findTapped(event) !== press.tapped) return;
      if (Math.hypot(clientX - press.x, clientY - press.y) > mostTapPixels) return;
      const { tapped } = press;
      latest = { tapped, at: event.timeStamp };
      // `detail` tells it from a click by keyboard.
      const traits = { bubbles: true, cancelable: true, detail: 1, clientX, clientY };
      tapped.dispatchEvent(new MouseEvent('click', traits));
    },
    { signal },
  );
  window.addEventListener(
    'click',
    (event) => {
      if (!event.isTrusted || !latest || event.timeStamp - latest.at > ownClickMs) return;
      if (event.target instanceof Node && latest.tapped.contains(event.target)) event.stopPropagation();
    },
    { capture: true, signal },
  );
}
