import { createStore, type StoreApi } from 'zustand/vanilla';
import {
  type ActiveGameRecord,
  activeGameStore,
  clearActiveGame,
  setActiveGame,
} from '#core/match/activeGameStore.ts';
import { clearMatch } from '#core/match/matchSyncStore.ts';
import { isTool } from '#runtime/rules/catalogue.ts';
import type { LoadingGate, MatchReference } from '#runtime/rules/records/match.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import { emit, type RoomVisit } from '../visit/roomVisit.ts';
import type { MatchOutcome } from './ending/matchResult.ts';
import { createInitialLoadingGate } from './loading/loadingGate.ts';

interface MatchPageState {
  room: RoomRecord | null;
  /** May belong to another match than the one shown. */
  gate: LoadingGate | null;
  /** False while the page itself has made up the gate. */
  isGateFromServer: boolean;
  /** Shown over the board at the end of a match. */
  outcome: MatchOutcome | null;
  /** The match that the user has just left: it stays on the screen until the next page is drawn. */
  leftGame: ActiveGameRecord | null;
}

export interface MatchPage extends RoomVisit {
  store: StoreApi<MatchPageState>;
}

/** The match that the user plays in this room. */
export function readPageGame(roomId: string): ActiveGameRecord | null {
  const { activeGame } = activeGameStore.getState();
  return activeGame?.roomId === roomId ? activeGame : null;
}

export const createMatchPageStore = ({ roomId, knownRoom }: Pick<RoomVisit, 'roomId' | 'knownRoom'>) =>
  createStore<MatchPageState>()(() => {
    const game = readPageGame(roomId);
    const isGated = game?.loadingGate === true && !isTool(game.gameSlug);
    return {
      room: knownRoom,
      gate: isGated ? createInitialLoadingGate(game) : null,
      isGateFromServer: false,
      outcome: null,
      leftGame: null,
    };
  });

/** Forgets the match and goes on to another page. */
export function leaveMatchFor(page: MatchPage, path: string) {
  page.store.setState({ leftGame: readPageGame(page.roomId) });
  clearMatch();
  clearActiveGame();
  page.goTo(path, { room: page.store.getState().room });
}

export function requestSync(page: MatchPage, matchId: string) {
  const match: MatchReference = { roomId: page.roomId, matchId };
  emit(page, socketEvents.gameSyncRequest, match);
}

/** Keeps a match's newest state; what the message does not say of its gate stays as it was. */
export function keepActiveGame({ roomId, matchId, gameSlug, state, loadingGate }: ActiveGameRecord) {
  const { activeGame } = activeGameStore.getState();
  const isGated = loadingGate ?? (activeGame?.matchId === matchId ? activeGame.loadingGate : undefined);
  const record = { roomId, matchId, gameSlug, state };
  setActiveGame(isGated === undefined ? record : { ...record, loadingGate: isGated });
}

export function dropGate({ store }: MatchPage) {
  store.setState({ gate: null, isGateFromServer: false });
}

/** Without a match id the gate of any match ends. */
export function endGate(page: MatchPage, matchId?: string) {
  dropGate(page);
  const { activeGame } = activeGameStore.getState();
  if (activeGame?.loadingGate && (matchId === undefined || activeGame.matchId === matchId)) {
    setActiveGame({ ...activeGame, loadingGate: false });
  }
}
