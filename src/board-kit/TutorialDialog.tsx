/*
 * Shows one tutorial step in a framed box with a character beside it. It keeps no state: the
 * caller holds the step and changes it in `onNextStep`, and gives the step's content as children.
 */
import type { ReactNode } from 'react';
import { mediaUrl } from '#media/mediaUrl.ts';
import { DialogFrame } from '#ui/dialogs/DialogFrame.tsx';
import { DialogOverlay } from '#ui/dialogs/DialogOverlay.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import './overlays.css';

const tutorialCharacterImageUrl = mediaUrl('src/assets/kit/tutorial-guide.png');

interface TutorialDialogProps {
  open: boolean;
  onClose: () => void;
  children?: ReactNode;
  /** Class of the backdrop. */
  className?: string;
  /** Class of the framed box. */
  contentClassName?: string;
  /**
   * When false, taps on the backdrop do nothing, not even go to the next step; Escape still works.
   */
  closeOnBackdropClick?: boolean;
  dir?: 'rtl' | 'ltr';
  title?: string;
  /** Index of the current step. */
  step?: number;
  totalSteps?: number;
  onNextStep?: () => void;
  /**
   * Undefined brings back the usual character, so a caller can set a picture for single steps
   * only.
   */
  characterImage?: string;
}

/** Escape and a tap outside the box go to the next step; after the last one they close the dialog. */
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
  // With three steps, 0 and 1 go on and 2 closes. Without `onNextStep`, or with the default single
  // step, it closes at once.
  const goOn = onNextStep && step < totalSteps - 1 ? onNextStep : onClose;
  return (
    <DialogOverlay
      open={open}
      label={title}
      onDismiss={goOn}
      onBackdropClick={closeOnBackdropClick ? goOn : null}
      dir={dir}
      layer="cover"
      className={joinClasses('tutorial-overlay', className)}
    >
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
    </DialogOverlay>
  );
}
