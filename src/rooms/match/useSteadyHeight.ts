import { useLayoutEffect, useRef } from 'react';

/** The on-screen keyboard needs about this long to close. */
const keyboardMs = 500;

/**
 * Keeps the height of an element while a text is written over it: on Android the keyboard makes the page smaller, which
 * would squeeze the board. Returns the element's ref.
 */
export function useSteadyHeight(isHeld: boolean) {
  const element = useRef<HTMLElement>(null);
  const release = useRef<ReturnType<typeof setTimeout>>(undefined);

  useLayoutEffect(() => {
    const held = element.current;
    if (!isHeld || !held) return;
    clearTimeout(release.current);
    held.style.height ||= `${held.offsetHeight}px`;
    return () => {
      release.current = setTimeout(() => {
        held.style.height = '';
      }, keyboardMs);
    };
  }, [isHeld]);
  return element;
}
