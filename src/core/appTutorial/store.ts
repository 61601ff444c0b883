import { createStore } from 'zustand/vanilla';
import { patchUsersMeAppTutorial } from '../rest/users.ts';
import { sessionStore } from '../session/store.ts';
import { markAppTutorialDone } from './deviceMark.ts';

export type TutorialStep =
  | 'home-start'
  | 'games-list'
  | 'rooms-list'
  | 'rooms-plus'
  | 'lobby-start'
  /** Shows nothing until the room can start. */
  | 'lobby-wait';

export type LobbyPhase = 'wait-players' | 'wait-ready' | 'downloading' | 'start';

interface AppTutorialState {
  activeStep: TutorialStep | null;
  /** First points at the list of rooms, then at the button that creates one. */
  roomsPhase: 'list' | 'plus';
  lobbyPhase: LobbyPhase;
  /** Element that the step points at; the page that renders it sets it. */
  target: HTMLElement | null;
  /** Called in place of the target's own click handler. */
  highlightAction: (() => void) | null;
  completing: boolean;
  /** The player got stuck in a step: the tutorial is hidden until the next page opens. */
  hasGivenWay: boolean;
  setActiveStep: (step: TutorialStep | null) => void;
  setRoomsPhase: (phase: 'list' | 'plus') => void;
  setLobbyPhase: (phase: LobbyPhase) => void;
  setTarget: (target: HTMLElement | null) => void;
  setHighlightAction: (action: (() => void) | null) => void;
  runHighlightAction: () => void;
  setGivenWay: (hasGivenWay: boolean) => void;
  /** Ends the tutorial for good, on this device and on the server. */
  complete: () => Promise<void>;
}

const nothingShown = { activeStep: null, target: null, highlightAction: null };

async function tellServer(token: string): Promise<boolean> {
  for (const failure of [
    'Failed to mark app tutorial complete:',
    'Retry failed to mark app tutorial complete:',
  ]) {
    try {
      await patchUsersMeAppTutorial(token);
      return true;
    } catch (error) {
      console.error(failure, error);
    }
  }
  return false;
}

export const appTutorialStore = createStore<AppTutorialState>()((set, get) => ({
  ...nothingShown,
  roomsPhase: 'list',
  lobbyPhase: 'wait-players',
  completing: false,
  hasGivenWay: false,
  setActiveStep: (activeStep) => set({ activeStep }),
  setRoomsPhase: (roomsPhase) => set({ roomsPhase }),
  setLobbyPhase: (lobbyPhase) => set({ lobbyPhase }),
  setTarget: (target) => set({ target }),
  setHighlightAction: (highlightAction) => set({ highlightAction }),
  setGivenWay: (hasGivenWay) => set({ hasGivenWay }),
  runHighlightAction: () => get().highlightAction?.(),

  async complete() {
    const { user, token, updateUser } = sessionStore.getState();
    if (!user || !token || get().completing) return;
    set(nothingShown);
    if (user.hasCompletedAppTutorial) return;
    set({ completing: true });
    updateUser({ hasCompletedAppTutorial: true });
    markAppTutorialDone(user.id);
    const isKnown = await tellServer(token);
    // Another user may have signed in meanwhile.
    if (!isKnown && sessionStore.getState().user?.id === user.id) {
      updateUser({ hasCompletedAppTutorial: false });
    }
    set({ completing: false });
  },
}));
