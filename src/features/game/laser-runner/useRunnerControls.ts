/*
 * Turns key presses and swipes into runner actions and hands them to `act`. Keys are heard on the
 * whole window, while swipes come through pointer handlers that the caller puts on an element. A
 * ref holds the one finger being followed, from its press until it is lifted, cancelled or loses
 * capture.
 */
import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';
import { isTyping } from '#board-kit/realtime/arena/arenaControls.ts';
import type { RunnerAction } from '#rules/records/realtime.ts';

type Action = RunnerAction['action'];

export const runnerKeyActions: Readonly<Record<string, Action>> = {
  ArrowLeft: 'left',
  KeyA: 'left',
  ArrowRight: 'right',
  KeyD: 'right',
  ArrowUp: 'jump',
  Space: 'jump',
  KeyW: 'jump',
  ArrowDown: 'slide',
  KeyS: 'slide',
  KeyC: 'prone',
};

/** Pixels that a finger has to move. */
const swipeLength = 22;

/** The action of a finger's way over the board; null while it is too short. */
function swipeAction(x: number, y: number): Action | null {
  if (Math.max(Math.abs(x), Math.abs(y)) < swipeLength) return null;
  // The longer direction wins and a tie counts as vertical. A way of (-30, 12) gives 'left', while
  // (16, 16) gives nothing, since neither part reaches 22.
  if (Math.abs(x) > Math.abs(y)) return x < 0 ? 'left' : 'right';
  return y < 0 ? 'jump' : 'slide';
}

/** Keys and swipes. Returns the pointer handlers of the surface to swipe on. */
export function useRunnerControls(isEnabled: boolean, act: (action: Action) => void) {
  const swipe = useRef<{ id: number; x: number; y: number; isSpent: boolean } | null>(null);

  const press = useEffectEvent((event: KeyboardEvent) => {
    const { altKey, code, ctrlKey, metaKey, repeat, target } = event;
    if (repeat || altKey || ctrlKey || metaKey || isTyping(target)) return;
    const action = Object.hasOwn(runnerKeyActions, code) ? runnerKeyActions[code] : undefined;
    if (!action) return;
    // Only keys with an action get here, so other keys keep their effect in the browser, while
    // arrows and Space no longer scroll the page.
    event.preventDefault();
    act(action);
  });
  useEffect(() => {
    if (!isEnabled) return;
    window.addEventListener('keydown', press);
    return () => {
      window.removeEventListener('keydown', press);
      swipe.current = null;
    };
  }, [isEnabled]);

  const follow = ({ clientX, clientY, pointerId }: PointerEvent) => {
    const current = swipe.current;
    if (!isEnabled || current?.id !== pointerId || current.isSpent) return;
    const action = swipeAction(clientX - current.x, clientY - current.y);
    if (!action) return;
    // One touch gives one action; the finger must be lifted before the next.
    current.isSpent = true;
    act(action);
  };
  const end = ({ pointerId }: PointerEvent) => {
    if (swipe.current?.id === pointerId) swipe.current = null;
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (!isEnabled || swipe.current || event.button !== 0) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      swipe.current = { id: event.pointerId, x: event.clientX, y: event.clientY, isSpent: false };
    },
    onPointerMove: follow,
    onPointerUp(event: PointerEvent) {
      // A quick flick may pass the swipe length only at its last point, so that point is measured
      // before the swipe is forgotten.
      follow(event);
      end(event);
    },
    onPointerCancel: end,
    onLostPointerCapture: end,
  };
}
