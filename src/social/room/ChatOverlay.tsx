/*
 * Draws the chat in a portal on the document body and closes it on Escape or a tap on an empty
 * spot. The presence state decides whether anything is drawn; while leaving, the overlay is inert
 * and its content is frozen.
 */
import { type MouseEvent, type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useModal } from '#ui/dialogs/useModal.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import { Freeze } from '#ui/motion/Freeze.tsx';
import { usePresence } from '#ui/motion/usePresence.ts';

interface ChatOverlayProps {
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
}

/**
 * Taps on these, or on anything within them, do not close the chat. New interactive elements must
 * match this selector.
 */
const controls = '[data-composer], a, button, input, audio, video, [role="button"], [role="slider"]';

/** The chat over the whole page. A tap beside its controls closes it. */
export function ChatOverlay({ isOpen, onClose, children }: ChatOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  const { isDrawn, isLeaving, opening } = usePresence(isOpen);
  useModal(isOpen, overlay, 'frame', onClose, { coversBoard: true });
  // Has to stay below the hooks, which must run on every render.
  if (!isDrawn) return null;

  const closeByTap = (event: MouseEvent) => {
    // React events bubble through portals to the component's parents, which must not take this tap
    // as theirs.
    event.stopPropagation();
    const { target } = event;
    // React also passes on clicks in sheets that messages have opened.
    const isInside = target instanceof Element && overlay.current?.contains(target);
    if (isInside && !target.closest(controls)) onClose();
  };

  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes it, too.
    <div
      key={opening}
      ref={overlay}
      role="dialog"
      aria-modal="true"
      aria-label="چت اتاق"
      tabIndex={-1}
      lang="fa"
      dir="rtl"
      inert={isLeaving}
      className={joinClasses('room-chat-overlay', isLeaving && 'is-leaving')}
      style={{ zIndex: layerIndex('frame') }}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={closeByTap}
    >
      <Freeze isFrozen={isLeaving}>
        <div className="room-chat">{children}</div>
      </Freeze>
    </div>,
    document.body,
  );
}
