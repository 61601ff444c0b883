import { useImperativeHandle, useState } from 'react';
import { mediaUrl } from '#media/mediaUrl.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { TutorialProps } from './boardProps.ts';
import { TutorialDialog } from './TutorialDialog.tsx';

const secondStepCharacterUrl = mediaUrl('src/assets/kit/tutorial-guide-2.png');

interface GameTutorialProps extends TutorialProps {
  /** Text of the button that opens the tutorial. */
  buttonText: string;
  steps: readonly { title: string; text: string }[];
  /** Key in local storage: the tutorial opens by itself until it has been closed once. */
  seenKey: string;
  /** False for a tutorial that is opened by hand only. */
  opensItself?: boolean;
}

function isSeen(key: string): boolean {
  try {
    return Boolean(localStorage.getItem(key));
  } catch {
    // Without storage it counts as seen, or it would open at every match.
    return true;
  }
}

function markSeen(key: string) {
  try {
    localStorage.setItem(key, 'true');
  } catch {
    // Without storage the tutorial does not open by itself anyway.
  }
}

/** Explains a game's rules step by step. */
export function GameTutorial({
  buttonText,
  steps,
  seenKey,
  opensItself = true,
  hideButton = false,
  ref,
}: GameTutorialProps) {
  const [isOpen, setIsOpen] = useState(() => opensItself && !isSeen(seenKey));
  const [stepIndex, setStepIndex] = useState(0);
  const step = steps[stepIndex];
  const isLast = stepIndex === steps.length - 1;

  const open = () => {
    setStepIndex(0);
    setIsOpen(true);
  };
  const close = () => {
    markSeen(seenKey);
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
