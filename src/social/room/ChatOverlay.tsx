import { type MouseEvent, type PointerEvent, type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useModal } from '#ui/dialogs/useModal.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import { Still } from '#ui/motion/Still.tsx';
import { usePresence } from '#ui/motion/usePresence.ts';

interface ChatOverlayProps {
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
}

const controls = '[data-composer], a, button, input, audio, video, [role="button"], [role="slider"]';
/** A longer press or a longer way of the finger is no tap: it has opened a message's actions or a reply. */
const longestTapMs = 400;
const longestTapPx = 10;

/** The chat over the whole page. A tap beside its controls closes it. */
export function ChatOverlay({ isOpen, onClose, children }: ChatOverlayProps) {
  const overlay = useRef<HTMLDivElement>(null);
  const pressed = useRef({ time: 0, x: 0, y: 0 });
  const { isDrawn, isLeaving } = usePresence(isOpen);
  useModal(isOpen, overlay, 'frame', onClose);
  if (!isDrawn) return null;

  const notePress = (event: PointerEvent) => {
    event.stopPropagation();
    pressed.current = { time: event.timeStamp, x: event.clientX, y: event.clientY };
  };
  const closeByTap = (event: MouseEvent) => {
    event.stopPropagation();
    const { target } = event;
    const { time, x, y } = pressed.current;
    const isTap =
      event.timeStamp - time < longestTapMs &&
      Math.hypot(event.clientX - x, event.clientY - y) < longestTapPx;
    // React also passes on clicks in sheets that messages have opened.
    const isInside = target instanceof Element && overlay.current?.contains(target);
    if (isTap && isInside && !target.closest(controls)) onClose();
  };

  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes it, too.
    <div
      ref={overlay}
      role="dialog"
      aria-modal="true"
      aria-label="چت اتاق"
      tabIndex={-1}
      dir="rtl"
      inert={isLeaving}
      className={joinClasses('room-chat-overlay', isLeaving && 'is-leaving')}
      style={{ zIndex: layerIndex('frame') }}
      onPointerDown={notePress}
      onClick={closeByTap}
    >
      <Still isStill={isLeaving}>
        <div className="room-chat">{children}</div>
      </Still>
    </div>,
    document.body,
  );
}
