/**
 * Keeps mouse events from a game that belong to no press on its canvas: a menu that closes at the touch leaves the
 * mouse events of that touch to the canvas beneath. Must come before the game's own listeners.
 */
export function hearOwnPressesOnly(canvas: HTMLCanvasElement) {
  let isPressed = false;
  canvas.addEventListener('pointerdown', ({ pointerId, pointerType }) => {
    isPressed = true;
    // A touch stays with its canvas by itself; a mouse must be held, or its release elsewhere goes unheard.
    if (pointerType !== 'touch') canvas.setPointerCapture(pointerId);
  });
  const filter = (event: MouseEvent) => {
    if (!isPressed) event.stopImmediatePropagation();
    if (event.type === 'mouseup' && event.buttons === 0) isPressed = false;
  };
  canvas.addEventListener('mousedown', filter);
  canvas.addEventListener('mouseup', filter);
}
