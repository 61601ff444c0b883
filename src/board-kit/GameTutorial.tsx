import { useImperativeHandle, useState } from 'react';
import { mediaUrl } from '#media/mediaUrl.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { TutorialProps } from './boardProps.ts';
import { markTutorialSeen, useIsTutorialSeen } from './seenTutorials.ts';
import { TutorialDialog } from './TutorialDialog.tsx';

const secondStepCharacterUrl = mediaUrl('src/assets/kit/tutorial-guide-2.png');

interface GameTutorialProps extends TutorialProps {
  /** Text of the button that opens the tutorial. */
  buttonText: string;
  steps: readonly { title: string; text: string }[];
  /** Key in local storage by which the device remembers that the tutorial has been closed. */
  seenKey: string;
  /**
   * Opens by itself while a match waits for its players, until it has been closed once. Never during a match: it would
   * cover the player's turns.
   */
  opensItself?: boolean;
}

/** Explains a game's rules step by step. */
export function GameTutorial({
  buttonText,
  steps,
  seenKey,
  opensItself = true,
  isMatchWaiting = false,
  hideButton = false,
  ref,
}: GameTutorialProps) {
  const isSeen = useIsTutorialSeen(seenKey);
  const [isOpen, setIsOpen] = useState(false);
  const [stepIndex, setStepIndex] = useState(0);
  const step = steps[stepIndex];
  const isLast = stepIndex === steps.length - 1;

  // It stays open when the match begins, as the player may be in the middle of a sentence.
  if (opensItself && !isSeen && isMatchWaiting && !isOpen) setIsOpen(true);

  const open = () => {
    setStepIndex(0);
    setIsOpen(true);
  };
  const close = () => {
    markTutorialSeen(seenKey);
    setIsOpen(false);
  };
  const goOn = () => (isLast ? close() : setStepIndex(stepIndex + 1));
  useImperativeHandle(ref, () => ({ open }));

  return (
    <>
      {!hideButton && <Button3D text={buttonText} height="50px" onClick={open} />}
      <TutorialDialog
        open={isOpen}
        onClose={close}
        title={step?.title}
        step={stepIndex}
        totalSteps={steps.length}
        onNextStep={goOn}
        characterImage={stepIndex === 1 ? secondStepCharacterUrl : undefined}
      >
        <p className="min-h-24 text-justify text-base leading-8">{step?.text}</p>
        <div className="my-3 flex justify-center gap-2" aria-hidden>
          {steps.map(({ title }, index) => (
            <span
              key={title}
              className={`h-2.5 rounded-full transition-colors ${index === stepIndex ? 'w-6 bg-gold' : 'w-2.5 bg-ink/25'}`}
            />
          ))}
        </div>
        <Button3D
          text={isLast ? 'پایان آموزش' : 'مرحله بعد'}
          color="green"
          width="100%"
          height="50px"
          onClick={goOn}
        />
      </TutorialDialog>
    </>
  );
}
