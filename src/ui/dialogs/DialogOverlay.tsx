import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '../joinClasses.ts';
import { type Layer, layerIndex } from '../layers.ts';
import { Freeze } from '../motion/Freeze.tsx';
import { usePresence } from '../motion/usePresence.ts';
import { useModal } from './useModal.ts';

interface DialogOverlayProps {
  open: boolean;
  /** Accessible name of the dialog. */
  label: string;
  /** Called on Escape; null ignores the key. */
  onDismiss: (() => void) | null;
  /** Called on a tap outside the panel; null ignores it. */
  onBackdropClick: (() => void) | null;
  dir: 'rtl' | 'ltr';
  layer: Layer;
  className?: string;
  children: ReactNode;
}

/** Dims the page and holds a dialog's panel, until the closing animation has ended. */
export function DialogOverlay({
  open,
  label,
  onDismiss,
  onBackdropClick,
  dir,
  layer,
  className,
  children,
}: DialogOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  /** Selecting text in the panel may end outside it: only a touch that also began on the backdrop closes the dialog. */
  const isBackdropTouched = useRef(false);
  const { isDrawn, isLeaving, opening } = usePresence(open);
  useModal(open, overlay, layer, onDismiss);
  if (!isDrawn) return null;

  return createPortal(
    <div
      key={opening}
      ref={overlay}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      aria-hidden={isLeaving}
      inert={isLeaving}
      tabIndex={-1}
      lang="fa"
      dir={dir}
      className={joinClasses('dialog-overlay', isLeaving && 'is-leaving', className)}
      style={{ zIndex: layerIndex(layer) }}
      onPointerDown={(event) => {
        event.stopPropagation();
        isBackdropTouched.current = event.target === event.currentTarget;
      }}
      onClick={(event) => {
        // React events of a portal bubble to its React parents, such as the list row that opened this dialog.
        event.stopPropagation();
        if (event.target === event.currentTarget && isBackdropTouched.current) onBackdropClick?.();
      }}
    >
      <Freeze isFrozen={isLeaving}>{children}</Freeze>
    </div>,
    document.body,
  );
}
