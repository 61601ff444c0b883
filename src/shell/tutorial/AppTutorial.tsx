import { useLayoutEffect, useSyncExternalStore } from 'react';
import { useLocation } from 'react-router';
import { useStore } from 'zustand';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { useNeedsAppTutorial } from '#core/appTutorial/useTutorialTarget.ts';
import { hasOpenModal, subscribeModals } from '#ui/dialogs/modalStack.ts';
import { TutorialStepView } from './TutorialStepView.tsx';
import { roomsListGameId, tutorialStepFor } from './tutorialSteps.ts';

/** Guides a new player from the home page to a first match. */
export function AppTutorial({ blocked = false }: { blocked?: boolean }) {
  const { pathname } = useLocation();
  const phases = useStore(appTutorialStore);
  const isNeeded = useNeedsAppTutorial();
  // The tutorial covers all dialogs and would block their buttons.
  const isDialogOpen = useSyncExternalStore(subscribeModals, hasOpenModal);
  const isShown = isNeeded && !blocked && !isDialogOpen && !phases.hasGivenWay;
  const step = isShown ? tutorialStepFor(pathname, phases) : null;
  const listedGameId = roomsListGameId(pathname);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page is another try
  useLayoutEffect(() => appTutorialStore.getState().setGivenWay(false), [pathname]);

  useLayoutEffect(() => {
    if (listedGameId) appTutorialStore.getState().setRoomsPhase('list');
  }, [listedGameId]);

  useLayoutEffect(() => {
    appTutorialStore.getState().setActiveStep(step);
  }, [step]);

  return step && step !== 'lobby-wait' ? <TutorialStepView step={step} /> : null;
}
