/*
 * Draws a tutorial step as a modal layer over the page, with a framed text panel and a character
 * picture. The caller owns the step number and the open flag; the dialog only reports through its
 * callbacks. One function, chosen on each render, serves both the modal hook and backdrop taps, so
 * both lead to the same step.
 */
import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { mediaUrl } from '#runtime/media/mediaUrl.ts';
import { AssetImage } from '#ui/AssetImage.tsx';
import { DialogFrame } from '#ui/DialogFrame.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Still } from '#ui/Still.tsx';
import { useModal } from '#ui/useModal.ts';
import { usePresence } from '#ui/usePresence.ts';
import './overlays.css';

const tutorialCharacterImageUrl = mediaUrl('src/assets/kit/tutorial-guide.png');

/** Above every other layer of the app. */
const tutorialZIndex = 100_000;

interface TutorialDialogProps {
  open: boolean;
  onClose: () => void;
  children?: ReactNode;
  /** Added to the backdrop. */
  className?: string;
  /** Added to the framed box. */
  contentClassName?: string;
  /**
   * False stops only the tap beside the box; the modal hook still receives the function that goes
   * on.
   */
  closeOnBackdropClick?: boolean;
  dir?: 'rtl' | 'ltr';
  title?: string;
  /** From 0. */
  step?: number;
  /**
   * Has an effect only together with onNextStep; without that callback the first step already
   * closes.
   */
  totalSteps?: number;
  onNextStep?: () => void;
  /**
   * Also the key of the image, so a new picture mounts a fresh element instead of changing the old
   * one.
   */
  characterImage?: string;
}

/** Escape and a tap beside the box go on to the next step, and close after the last one. */
export function TutorialDialog({
  open,
  onClose,
  children,
  className,
  contentClassName,
  closeOnBackdropClick = true,
  dir = 'rtl',
  title = 'آموزش بازی',
  step = 0,
  totalSteps = 1,
  onNextStep,
  characterImage = tutorialCharacterImageUrl,
}: TutorialDialogProps) {
  const backdrop = useRef<HTMLDivElement>(null);
  const { isDrawn, isLeaving } = usePresence(open);
  // With three steps, 0 and 1 advance and 2 closes.
  const goOn = onNextStep && step < totalSteps - 1 ? onNextStep : onClose;
  useModal(open, backdrop, tutorialZIndex, goOn);
  // Must stay below the hooks, which React needs to run in the same order on every render.
  if (!isDrawn) return null;

  // In the body, the layer escapes clipping and stacking by the board's elements. React events
  // still bubble to the board through the component tree, which is why the handlers stop them.
  return createPortal(
    <div
      ref={backdrop}
      role="dialog"
      aria-modal="true"
      aria-label={title}
      aria-hidden={isLeaving}
      inert={isLeaving}
      tabIndex={-1}
      dir={dir}
      className={joinClasses('dialog-overlay tutorial-overlay', isLeaving && 'is-leaving', className)}
      style={{ zIndex: tutorialZIndex }}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={(event) => {
        // The board below is this dialog's React parent.
        event.stopPropagation();
        // Taps inside the panel bubble up here with an inner element as target, and must not
        // advance the tutorial.
        if (event.target === event.currentTarget && closeOnBackdropClick) goOn();
      }}
    >
      <Still isStill={isLeaving}>
        <div className={joinClasses('tutorial-panel', contentClassName)}>
          <DialogFrame />
          <h2 className="dialog-title relative h-[50px] shrink-0 px-4 pt-1.5">{title}</h2>
          <div className="dialog-body">{children}</div>
        </div>
        <div className="tutorial-stage">
          <AssetImage
            key={characterImage}
            src={characterImage}
            alt="Character"
            draggable={false}
            className="tutorial-character"
          />
        </div>
      </Still>
    </div>,
    document.body,
  );
}
