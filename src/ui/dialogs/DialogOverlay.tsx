import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '../joinClasses.ts';
import { type Layer, layerIndex } from '../layers.ts';
import { Freeze } from '../motion/Freeze.tsx';
import { usePresence } from '../motion/usePresence.ts';
import { reactionMs } from './secondTap.ts';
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
  /** The dialog opens without the user's doing, possibly below his finger. */
  isUnasked?: boolean;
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
  isUnasked = false,
  className,
  children,
}: DialogOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  /** Selecting text in the panel may end outside it: only a touch that also began on the backdrop closes the dialog. */
  const isBackdropTouched = useRef(false);
  /** Time of the first frame that shows the dialog: leaving a 3D board may hold it up. */
  const shownAt = useRef(Number.POSITIVE_INFINITY);
  /** False while the latest press began before the user could react to what had opened. */
  const isPressMeant = useRef(false);
  const { isDrawn, isLeaving, opening } = usePresence(open);
  useModal(open, overlay, layer, onDismiss);
  useLayoutEffect(() => {
    if (!open) return;
    shownAt.current = Number.POSITIVE_INFINITY;
    isPressMeant.current = false;
    const frame = requestAnimationFrame(() => {
      shownAt.current = performance.now();
    });
    return () => cancelAnimationFrame(frame);
  }, [open]);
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
      className={joinClasses(
        'dialog-overlay',
        isLeaving && 'is-leaving',
        isUnasked && 'is-unasked',
        className,
      )}
      style={{ zIndex: layerIndex(layer) }}
      onPointerDownCapture={({ timeStamp }) => {
        isPressMeant.current = timeStamp - shownAt.current >= reactionMs;
      }}
      onPointerDown={(event) => {
        event.stopPropagation();
        isBackdropTouched.current = event.target === event.currentTarget;
      }}
      onClickCapture={(event) => {
        // Others were meant for the page below. Clicks by keyboard have `detail` 0.
        if (isUnasked && !isPressMeant.current && event.detail > 0) event.stopPropagation();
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
