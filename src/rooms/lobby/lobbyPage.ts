import { createStore, type StoreApi } from 'zustand/vanilla';
import { blurActiveElement } from '#core/blurActiveElement.ts';
import { setActiveGame } from '#core/match/activeGameStore.ts';
import { showToast } from '#core/messages/toastStore.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import type { RoomVisit } from '../visit/roomVisit.ts';
import { absenceNotice } from '../visit/useRoomMembershipWatcher.ts';
import type { Decision, DecisionKind } from './decisions.ts';

interface LobbyState {
  room: RoomRecord | null;
  isLoading: boolean;
  /** The latest error; cleared by the next message about the room. */
  error: string | null;
  /** The user may enter the room only with a subscription. */
  isSubscriptionNeeded: boolean;
  /** The user is leaving, so unmounting the page must not send another "room:leave". */
  isLeaving: boolean;
  /** The owner's start request is pending; a second one would be refused. */
  isStarting: boolean;
  /** Those that the server has not answered; of each kind the latest. */
  decisions: ReadonlyMap<DecisionKind, Decision>;
}

export interface LobbyPage extends RoomVisit {
  store: StoreApi<LobbyState>;
}

export const createLobbyStore = (room: RoomRecord | null) =>
  createStore<LobbyState>()(() => ({
    room,
    isLoading: true,
    error: null,
    isSubscriptionNeeded: false,
    isLeaving: false,
    isStarting: false,
    decisions: new Map(),
  }));

/** Shows an error once, even if it is repeated. */
export function showLobbyError({ store }: LobbyPage, message: string) {
  if (store.getState().error !== message) showToast(message);
  store.setState({ error: message, isStarting: false });
}

const listPath = (gameId?: string) => (gameId ? `/games/${gameId}/rooms` : '/games');

/** For a user who is no longer a member. */
export function leaveToRoomList(
  page: LobbyPage,
  gameId = page.store.getState().room?.gameId,
  notice?: string,
) {
  page.store.setState({ isLeaving: true });
  page.returnToRoomList(gameId, notice);
}

/** For a user who finds out only now that he has lost his seat, or that the room is gone. */
export function leaveLostRoom(page: LobbyPage, gameId?: string) {
  leaveToRoomList(page, gameId, page.wasRoomMember() ? absenceNotice : undefined);
}

/** For a room that does not exist any more, as after a tap on an old invitation. */
export function leaveGoneRoom(page: LobbyPage) {
  if (!page.wasRoomMember()) showToast('این اتاق دیگر وجود ندارد.', 'info');
  leaveLostRoom(page);
}

/** For a user who never was a member, or who has asked to leave. */
export function goToRoomList({ goTo, store }: LobbyPage) {
  store.setState({ isLeaving: true });
  goTo(listPath(store.getState().room?.gameId));
}

export function goToGamePage({ goTo, roomId, store }: LobbyPage, options?: { replace: boolean }) {
  blurActiveElement();
  store.setState({ isLeaving: true });
  goTo(`/rooms/${roomId}/game`, { ...options, room: store.getState().room });
}

/** The state is missing in broadcasts because it differs between players; the match page requests it. */
export function syncActiveGameFromRoom({ roomId }: LobbyPage, { activeMatch, status }: RoomRecord) {
  if (status !== 'in_game' || !activeMatch?.state) return;
  const { matchId, gameSlug, state } = activeMatch;
  setActiveGame({ roomId, matchId, gameSlug, state });
}
