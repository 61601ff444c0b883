import { layerIndex } from '../layers.ts';

/** Nobody sees a change and taps on purpose sooner, in milliseconds. Style sheets repeat the number: `untouchable`. */
export const reactionMs = 400;

/** Slow phones show only after this time what a tap has opened. */
const slowestChangeMs = 1000;

/** Not the event itself, which would keep the tapped page in memory. */
let lastTap: { x: number; y: number; at: number } | undefined;

// While it is captured, no handler has opened or closed anything yet. Boards act before a click, or without one.
globalThis.addEventListener?.(
  'pointerup',
  ({ clientX, clientY, timeStamp }) => {
    lastTap = { x: clientX, y: clientY, at: timeStamp };
  },
  true,
);

/** A finger that moves further is not tapping, in pixels. */
const longestTapMove = 10;
const guardClass = 'second-tap-guard';

/** Hands a press to what lies below the guard, which then follows the finger. */
function passOn(press: PointerEvent) {
  const { clientX, clientY, pointerId } = press;
  const below = document
    .elementsFromPoint(clientX, clientY)
    .find((element) => !element.classList.contains(guardClass));
  below?.setPointerCapture(pointerId);
  below?.dispatchEvent(new PointerEvent('pointerdown', press));
}

/**
 * For the moment after a tap has changed the page: keeps its second one from what has just appeared below the finger,
 * such as the button that buys. Taps elsewhere count at once, and a finger that stays or moves is passed on, as it may
 * steer a figure.
 */
export function guardSecondTap() {
  if (!lastTap || performance.now() - lastTap.at > slowestChangeMs) return;
  const guard = document.createElement('div');
  guard.className = guardClass;
  guard.style.left = `${lastTap.x}px`;
  guard.style.top = `${lastTap.y}px`;
  guard.style.zIndex = String(layerIndex('cover'));
  let press: PointerEvent | null = null;
  const letGo = () => {
    if (press) passOn(press);
    press = null;
  };
  guard.addEventListener('pointerdown', (event) => {
    press ??= event;
  });
  guard.addEventListener('pointermove', ({ clientX, clientY, pointerId }) => {
    if (press?.pointerId !== pointerId) return;
    if (Math.hypot(clientX - press.clientX, clientY - press.clientY) > longestTapMove) letGo();
  });
  for (const type of ['pointerup', 'pointercancel'] as const) {
    guard.addEventListener(type, ({ pointerId }) => {
      if (press?.pointerId === pointerId) press = null;
    });
  }
  // No click follows, even if the guard has gone before the finger.
  guard.addEventListener('touchend', (event) => event.cancelable && event.preventDefault());
  // The focus stays in the field of a dialog that has just opened.
  guard.addEventListener('mousedown', (event) => event.preventDefault());
  document.body.append(guard);
  setTimeout(() => {
    letGo();
    guard.remove();
  }, reactionMs);
}
