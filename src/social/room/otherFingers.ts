/** A browser that does send a click of its own does so within this time. */
const ownClickMs = 700;

/** A finger that moves further is not tapping, as browsers see it. */
const mostTapPixels = 15;

const buttonAt = ({ clientX, clientY }: PointerEvent): HTMLButtonElement | null =>
  document.elementFromPoint(clientX, clientY)?.closest<HTMLButtonElement>('button:enabled') ?? null;

/**
 * While one finger holds the screen, browsers send no click for the taps of others. This sends it, so that a player can
 * talk and play at the same time.
 */
export function clickForOtherFingers(signal: AbortSignal) {
  const pressed = new Map<number, { button: HTMLButtonElement; x: number; y: number }>();
  let latest: { button: HTMLButtonElement; at: number } | null = null;

  window.addEventListener(
    'pointerdown',
    (event) => {
      const { clientX: x, clientY: y, isPrimary, pointerId } = event;
      const button = isPrimary ? null : buttonAt(event);
      if (button) pressed.set(pointerId, { button, x, y });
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
      if (!press || buttonAt(event) !== press.button) return;
      if (Math.hypot(clientX - press.x, clientY - press.y) > mostTapPixels) return;
      const { button } = press;
      latest = { button, at: event.timeStamp };
      // `detail` tells it from a click by keyboard.
      const traits = { bubbles: true, cancelable: true, detail: 1, clientX, clientY };
      button.dispatchEvent(new MouseEvent('click', traits));
    },
    { signal },
  );
  window.addEventListener(
    'click',
    (event) => {
      if (!event.isTrusted || !latest || event.timeStamp - latest.at > ownClickMs) return;
      if (event.target instanceof Node && latest.button.contains(event.target)) event.stopPropagation();
    },
    { capture: true, signal },
  );
}
