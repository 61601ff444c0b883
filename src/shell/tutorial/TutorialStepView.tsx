/*
 * Turns a tutorial step into the settings of a `SpotlightOverlay`: its text, its hand and what a
 * click does. The target and the actions come from the tutorial store.
 */
import { useStore } from 'zustand';
import { appTutorialStore, type TutorialStep } from '#core/appTutorial/store.ts';
import { SpotlightOverlay } from './SpotlightOverlay.tsx';

type ShownStep = Exclude<TutorialStep, 'lobby-wait'>;

/**
 * A record over `ShownStep`, so a new step does not compile until it has a text here.
 */
const tutorialTipTexts: Record<ShownStep, string> = {
  'home-start': 'روی گزینه START بزن تا وارد لیست بازی‌ها شوی',
  'games-list': 'یکی از بازی‌ها را انتخاب کن',
  'rooms-list': 'اینجا می‌تونی لیست اتاق‌هایی که بقیه ساختن رو ببینی',
  'rooms-plus': 'روی + بزن تا اتاق جدید بسازی',
  'lobby-start': 'روی Start بزن تا بازی شروع شود',
};

export function TutorialStepView({ step }: { step: ShownStep }) {
  // In `rooms-list` a click anywhere, the target included, moves on to `rooms-plus`. In
  // `lobby-start` a click on the target calls `runHighlightAction` instead.
  const { target, setRoomsPhase, runHighlightAction } = useStore(appTutorialStore);
  return (
    <SpotlightOverlay
      open
      target={target}
      description={tutorialTipTexts[step]}
      tipLift={step === 'rooms-plus' ? 72 : 0}
      showHand={step !== 'games-list' && step !== 'rooms-list'}
      handFlip={step === 'rooms-plus'}
      onBackdropClick={step === 'rooms-list' ? () => setRoomsPhase('plus') : undefined}
      captureTargetClick={step === 'lobby-start'}
      onTargetClick={runHighlightAction}
    />
  );
}
