/**
 * Hides mouse events from Phaser that belong to no press on its canvas: when a menu closes on touch, the browser sends
 * the mouse events of that touch to the canvas below. Call it before Phaser adds its own listeners.
 */
export function ignoreOutsidePresses(canvas: HTMLCanvasElement) {
  let isPressed = false;
  canvas.addEventListener('pointerdown', ({ pointerId, pointerType }) => {
    isPressed = true;
    // Touch pointers are captured implicitly; a mouse has to be captured, or its release outside the canvas would be
    // missed.
    if (pointerType !== 'touch') canvas.setPointerCapture(pointerId);
  });
  const filter = (event: MouseEvent) => {
    if (!isPressed) event.stopImmediatePropagation();
    if (event.type === 'mouseup' && event.buttons === 0) isPressed = false;
  };
  canvas.addEventListener('mousedown', filter);
  canvas.addEventListener('mouseup', filter);
}
