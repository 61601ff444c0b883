import { createStore, type StoreApi } from 'zustand/vanilla';
import {
  type ActiveGameRecord,
  activeGameStore,
  clearActiveGame,
  setActiveGame,
} from '#core/match/activeGameStore.ts';
import { clearMatch, isMoveAwaited } from '#core/match/matchSyncStore.ts';
import { isTool } from '#rules/catalogue.ts';
import type { LoadingGate, MatchReference } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { emit, isRoomShown, type RoomVisit } from '../visit/roomVisit.ts';
import type { MatchOutcome } from './ending/matchResult.ts';
import { createInitialLoadingGate } from './loading/loadingGate.ts';

interface MatchPageState {
  room: RoomRecord | null;
  /** May belong to another match than the displayed one. */
  gate: LoadingGate | null;
  /** False while `gate` is the page's own placeholder. */
  isGateFromServer: boolean;
  /** Who has asked to cancel which match, as far as the user has been told. */
  toldCancelVotes: readonly string[];
  /** Banner over the board at the end of a match. */
  outcome: MatchOutcome | null;
  /** The match that the user has just left, shown until the next page renders. */
  leftGame: ActiveGameRecord | null;
}

export interface MatchPage extends RoomVisit {
  store: StoreApi<MatchPageState>;
}

/** The stored match, if it belongs to this room. */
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
      toldCancelVotes: [],
      outcome: null,
      leftGame: null,
    };
  });

/** Removes the match from the store and navigates to another page. */
export function leaveMatchFor(page: MatchPage, path: string) {
  page.store.setState({ leftGame: readPageGame(page.roomId) });
  clearMatch();
  clearActiveGame();
  // The server's answer can come after the user has gone on to another page.
  if (isRoomShown(page.roomId)) page.goTo(path, { room: page.store.getState().room });
}

export function requestSync(page: MatchPage, matchId: string) {
  const match: MatchReference = { roomId: page.roomId, matchId };
  emit(page, socketEvents.gameSyncRequest, match);
}

/**
 * The server answers with everything that the page may have missed, including the result of its match, which may have
 * ended while the lobby gave way to this page.
 */
export function joinMatchRoom(page: MatchPage) {
  const { roomId, store } = page;
  const matchId = readPageGame(roomId)?.matchId ?? store.getState().room?.activeMatch?.matchId;
  emit(page, socketEvents.roomJoin, { roomId, existingMemberOnly: true, matchId });
}

/**
 * Stores what the server has sent about a match. The page shows the match of `activeGameStore`, which also survives a
 * reload. `matchSyncStore`, changed by `apply`, knows which version that is, for commands, predictions and the order of
 * messages. Without `loadingGate` in the message the gate stays as it is.
 */
export function storeMatch<Message extends ActiveGameRecord & { version?: number }>(
  message: Message,
  apply: (message: Message) => void,
) {
  apply(message);
  const { roomId, matchId, gameSlug, version, loadingGate } = message;
  const { activeGame } = activeGameStore.getState();
  const shown = activeGame?.matchId === matchId ? activeGame : null;
  const isGated = loadingGate ?? shown?.loadingGate;
  const isMoveShown = shown !== null && version !== undefined && isMoveAwaited({ matchId, version });
  const record = { roomId, matchId, gameSlug, state: isMoveShown ? shown.state : message.state };
  setActiveGame(isGated === undefined ? record : { ...record, loadingGate: isGated });
}

export function dropGate({ store }: MatchPage) {
  store.setState({ gate: null, isGateFromServer: false });
}

/** Without `matchId` it removes the gate of any match. */
export function endGate(page: MatchPage, matchId?: string) {
  dropGate(page);
  const { activeGame } = activeGameStore.getState();
  if (activeGame?.loadingGate && (matchId === undefined || activeGame.matchId === matchId)) {
    setActiveGame({ ...activeGame, loadingGate: false });
  }
}
