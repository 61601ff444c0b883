import type { PointerEvent as ReactPointerEvent } from 'react';

const messageLongPressMs = 480;
/** Pixels that a finger may move during a long press. */
const pressMoveTolerancePx = 10;
const swipeStartPx = 8;
/** A vertical move of this length scrolls the list. */
const swipeVerticalCancelPx = 12;
const swipeReplyTriggerPx = 56;
const swipeReplyMaxPx = 88;

/** Elements that handle presses themselves. A picture's link only handles taps. */
const ownPresses = 'a:not(.message-square), button, video, input, textarea, select, [role="slider"]';

interface MessageGestures {
  onReply?: () => void;
  onLongPress?: () => void;
  onSwipe: (isSwiping: boolean) => void;
}

/** Ends the current gesture; only one message at a time can have one. */
let endCurrent: (() => void) | null = null;

/**
 * Keeps the click that follows a finished gesture from what is now under the finger, such as a menu that the long press
 * has opened.
 */
function swallowClick() {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  const swallow = (event: MouseEvent) => {
    // Clicks by keyboard have no count.
    if (event.detail === 0) return;
    event.preventDefault();
    event.stopPropagation();
    end.abort();
  };
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerdown', () => end.abort(), options);
}

/**
 * Follows a press on a message's row until it ends. The swipe is written directly to the row's `--swipe`, in pixels, so
 * that nothing is rendered while the finger moves.
 */
export function followMessagePress(
  press: ReactPointerEvent<HTMLElement>,
  { onReply, onLongPress, onSwipe }: MessageGestures,
) {
  const { currentTarget: row, target, pointerId, clientX, clientY } = press;
  if (press.pointerType === 'mouse' && press.button !== 0) return;
  // React also reports presses in dialogs that a part of the message has opened.
  if (!(target instanceof Element) || !row.contains(target) || target.closest(ownPresses)) return;
  // A primary pointer is the only finger on the screen, so that the end of the earlier gesture was missed.
  if (endCurrent && !press.isPrimary) return;
  endCurrent?.();

  let stage: 'pressed' | 'swiping' | 'held' = 'pressed';
  let offset = 0;
  const over = new AbortController();

  const holdTimer = setTimeout(() => {
    if (!onLongPress || !row.isConnected) return;
    stage = 'held';
    onLongPress();
  }, messageLongPressMs);

  const end = () => {
    endCurrent = null;
    clearTimeout(holdTimer);
    over.abort();
    if (stage !== 'swiping') return;
    row.style.touchAction = '';
    row.style.removeProperty('--swipe');
    if (row.hasPointerCapture(pointerId)) row.releasePointerCapture(pointerId);
    onSwipe(false);
  };

  const startSwipe = () => {
    stage = 'swiping';
    clearTimeout(holdTimer);
    row.style.touchAction = 'none';
    try {
      row.setPointerCapture(pointerId);
    } catch {
      // The pointer has just left the screen.
    }
    onSwipe(true);
  };

  const move = (event: PointerEvent) => {
    if (event.pointerId !== pointerId || stage === 'held') return;
    const left = clientX - event.clientX;
    const sideways = Math.abs(left);
    const vertical = Math.abs(event.clientY - clientY);
    if (Math.max(sideways, vertical) > pressMoveTolerancePx) clearTimeout(holdTimer);
    if (!onReply) return;
    if (stage === 'pressed') {
      if (vertical > swipeVerticalCancelPx && vertical > sideways) return end();
      if (left <= swipeStartPx || left <= vertical) return;
      startSwipe();
    }
    event.preventDefault();
    offset = Math.min(swipeReplyMaxPx, Math.max(0, left));
    row.style.setProperty('--swipe', String(offset));
  };

  /** Without it, browsers treat a quick swipe as a fling and swallow taps during the next moment. */
  const keepFromBrowser = (event: TouchEvent) => {
    if (stage !== 'pressed' && event.cancelable) event.preventDefault();
  };

  const release = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    if (stage !== 'pressed' && event.type === 'pointerup') swallowClick();
    end();
    if (stage === 'swiping' && offset >= swipeReplyTriggerPx) onReply?.();
  };

  endCurrent = end;
  const { signal } = over;
  row.addEventListener('touchmove', keepFromBrowser, { passive: false, signal });
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', release, { signal });
  window.addEventListener('pointercancel', release, { signal });
  // Android's menu for pictures would end the press.
  window.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
}
