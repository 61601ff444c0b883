/*
 * Links React components to the tutorial: one hook tells whether the signed-in user still needs
 * it, the other registers the element to point at.
 */
import { useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { sessionStore } from '../session/store.ts';
import { needsAppTutorial } from './deviceMark.ts';
import { appTutorialStore } from './store.ts';

export const useNeedsAppTutorial = () => useStore(sessionStore, ({ user }) => needsAppTutorial(user));

/** Returns a ref callback for the element that the tutorial points at while `active` is true. */
export function useTutorialTarget(active: boolean): (element: HTMLElement | null) => void {
  // State and not a ref, so that mounting or swapping the element runs the effect again.
  const [element, setElement] = useState<HTMLElement | null>(null);

  useLayoutEffect(() => {
    if (!active || !element) return;
    appTutorialStore.getState().setTarget(element);
    return () => {
      const { target, setTarget } = appTutorialStore.getState();
      // Another component may have set its own target by now, which must stay.
      if (target === element) setTarget(null);
    };
  }, [active, element]);

  return setElement;
}
