/** A browser that does send a click of its own does so within this time. */
const ownClickMs = 700;

const buttonAt = ({ clientX, clientY }: PointerEvent): HTMLButtonElement | null =>
  document.elementFromPoint(clientX, clientY)?.closest<HTMLButtonElement>('button:enabled') ?? null;

/**
 * While one finger holds the screen, browsers send no click for the taps of others. This sends it, so that a player can
 * talk and play at the same time.
 */
export function clickForOtherFingers(signal: AbortSignal) {
  const pressed = new Map<number, HTMLButtonElement | null>();
  let latest: { button: HTMLButtonElement; at: number } | null = null;

  window.addEventListener(
    'pointerdown',
    (event) => {
      if (!event.isPrimary) pressed.set(event.pointerId, buttonAt(event));
    },
    { capture: true, signal },
  );
  window.addEventListener('pointercancel', ({ pointerId }) => pressed.delete(pointerId), { signal });
  window.addEventListener(
    'pointerup',
    (event) => {
      const button = pressed.get(event.pointerId);
      pressed.delete(event.pointerId);
      if (!button || buttonAt(event) !== button) return;
      latest = { button, at: event.timeStamp };
      const { clientX, clientY } = event;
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
