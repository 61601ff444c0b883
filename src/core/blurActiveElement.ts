/*
 * Takes the focus away from the active element, on request or, on iOS, when a component mounts,
 * before it is painted.
 */
import { useLayoutEffect } from 'react';
import { isIos } from '#media/platform.ts';

/** Closes an on-screen keyboard. */
export function blurActiveElement() {
  const { activeElement, body } = document;
  if (activeElement instanceof HTMLElement && activeElement !== body) activeElement.blur();
}

export function useBlurActiveElementOnIosMount() {
  useLayoutEffect(() => {
    if (isIos()) blurActiveElement();
  }, []);
}
