import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import type { Layer } from '../layers.ts';
import { type Modal, openModal } from './modalStack.ts';
import { guardSecondTap } from './secondTap.ts';

/**
 * Registers an open dialog or sheet in the modal stack, and keeps the second of two quick taps from what it covers or
 * uncovers; on a board that it uncovers a player goes on at once. `element` must be mounted while `open` is true.
 */
export function useModal(
  open: boolean,
  element: RefObject<HTMLElement | null>,
  layer: Layer,
  dismiss: (() => void) | null,
  { coversBoard = false } = {},
) {
  const modal = useRef<Modal>(null);

  useLayoutEffect(() => {
    if (!open || !element.current) return;
    modal.current = { element: element.current, layer, dismiss: null };
    return openModal(modal.current);
  }, [open, element, layer]);

  useLayoutEffect(() => {
    if (!open) return;
    guardSecondTap();
    return coversBoard ? undefined : guardSecondTap;
  }, [open, coversBoard]);

  useEffect(() => {
    if (modal.current) modal.current.dismiss = dismiss;
  });
}
