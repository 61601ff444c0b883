import { type Layer, layerIndex } from '../layers.ts';

export interface Modal {
  element: HTMLElement;
  layer: Layer;
  /** Called on Escape; null when the modal cannot be dismissed. */
  dismiss: (() => void) | null;
}

/** Open dialogs and sheets, oldest first. */
const openModals: Modal[] = [];
const listeners = new Set<() => void>();
let overflowBeforeLock = '';

export const hasOpenModal = () => openModals.length > 0;

export function subscribeModals(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function tellListeners() {
  for (const listener of listeners) listener();
}

const focusable =
  'a[href], button:not(:disabled), input:not(:disabled), select:not(:disabled), textarea:not(:disabled), [tabindex]:not([tabindex="-1"])';

function topModal(): Modal | undefined {
  return openModals.reduce<Modal | undefined>(
    (top, modal) => (top && layerIndex(top.layer) > layerIndex(modal.layer) ? top : modal),
    undefined,
  );
}

/** Closes the topmost dialog, as Escape does. Returns false when there is none or it cannot be dismissed. */
export function dismissTopModal(): boolean {
  const dismiss = topModal()?.dismiss;
  dismiss?.();
  return Boolean(dismiss);
}

/** Focus trap: Tab cycles inside the modal. */
function keepFocusInside({ element }: Modal, event: KeyboardEvent) {
  const stops = [...element.querySelectorAll<HTMLElement>(focusable)].filter(
    (stop) => stop.getClientRects().length > 0,
  );
  const [first, last] = [stops[0], stops.at(-1)];
  const focused = document.activeElement;
  const isOutside = !element.contains(focused) || focused === element;
  const edge = event.shiftKey ? first : last;
  if (!isOutside && focused !== edge) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

function handleKey(event: KeyboardEvent) {
  const top = topModal();
  if (!top || event.defaultPrevented) return;
  if (event.key === 'Tab') keepFocusInside(top, event);
  if (event.key !== 'Escape') return;
  event.preventDefault();
  top.dismiss?.();
}

/**
 * Locks the page's scrolling and handles Escape and Tab for the topmost modal. Scrolling is unlocked when the last
 * modal closes, in whatever order they do.
 */
export function openModal(modal: Modal): () => void {
  const focusedBefore = document.activeElement;
  if (openModals.length === 0) {
    overflowBeforeLock = document.body.style.overflow;
    document.body.style.overflow = 'hidden';
    window.addEventListener('keydown', handleKey);
  }
  openModals.push(modal);
  tellListeners();
  if (topModal() === modal && !modal.element.contains(focusedBefore)) {
    modal.element.focus({ preventScroll: true });
  }

  return () => {
    openModals.splice(openModals.indexOf(modal), 1);
    tellListeners();
    if (openModals.length === 0) {
      document.body.style.overflow = overflowBeforeLock;
      window.removeEventListener('keydown', handleKey);
    }
    const focused = document.activeElement;
    const isFocusLost = !focused || focused === document.body || modal.element.contains(focused);
    if (isFocusLost && focusedBefore instanceof HTMLElement) focusedBefore.focus({ preventScroll: true });
  };
}
