import { layerIndex } from '../layers.ts';

/** Nobody sees a change and taps on purpose sooner, in milliseconds; surfaces.css repeats the number. */
export const reactionMs = 400;

/** Slow phones show only after this time what a tap has opened. */
const slowestChangeMs = 1000;

/** Not the event itself, which would keep the tapped page in memory. */
let lastTap: { x: number; y: number; at: number } | undefined;

// While it is captured, no handler has opened or closed anything yet. Clicks by keyboard have `detail` 0.
globalThis.addEventListener?.(
  'click',
  (event) => {
    if (!(event instanceof MouseEvent) || event.detail === 0) return;
    lastTap = { x: event.clientX, y: event.clientY, at: event.timeStamp };
  },
  true,
);

/**
 * For the moment after a tap has changed the page: keeps its second one from what has just appeared below the finger,
 * such as the button that buys. Taps elsewhere count at once.
 */
export function guardSecondTap() {
  if (!lastTap || performance.now() - lastTap.at > slowestChangeMs) return;
  const guard = document.createElement('div');
  guard.className = 'second-tap-guard';
  guard.style.left = `${lastTap.x}px`;
  guard.style.top = `${lastTap.y}px`;
  guard.style.zIndex = String(layerIndex('cover'));
  const endSoon = () => setTimeout(() => guard.remove(), reactionMs);
  let timer = endSoon();
  guard.addEventListener('pointerdown', () => {
    // It stays until the finger has left.
    clearTimeout(timer);
    timer = endSoon();
  });
  // The focus stays in the field of a dialog that has just opened.
  guard.addEventListener('mousedown', (event) => event.preventDefault());
  document.body.append(guard);
}
