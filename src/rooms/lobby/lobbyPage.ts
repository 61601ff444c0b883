import { createStore, type StoreApi } from 'zustand/vanilla';
import { blurActiveElement } from '#core/blurActiveElement.ts';
import { setActiveGame } from '#core/match/activeGameStore.ts';
import { showToast } from '#core/messages/toastStore.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import type { RoomVisit } from '../visit/roomVisit.ts';

interface LobbyState {
  room: RoomRecord | null;
  isLoading: boolean;
  /** What went wrong last; forgotten as soon as the room is heard of again. */
  error: string | null;
  /** The way out is decided: closing the page must not send another "room:leave". */
  isLeaving: boolean;
  /** The owner's start is on its way: a second tap would only be refused. */
  isStarting: boolean;
}

export interface LobbyPage extends RoomVisit {
  store: StoreApi<LobbyState>;
}

export const createLobbyStore = (room: RoomRecord | null) =>
  createStore<LobbyState>()(() => ({
    room,
    isLoading: true,
    error: null,
    isLeaving: false,
    isStarting: false,
  }));

/** Shows a failure once, however often it comes. */
export function showLobbyError({ store }: LobbyPage, message: string) {
  if (store.getState().error !== message) showToast(message);
  store.setState({ error: message, isStarting: false });
}

const listPath = (gameId?: string) => (gameId ? `/games/${gameId}/rooms` : '/games');

/** The user is no longer in the room. */
export function leaveToRoomList(page: LobbyPage, gameId = page.store.getState().room?.gameId) {
  page.store.setState({ isLeaving: true });
  page.returnToRoomList(gameId);
}

/** The user never was in the room, or has said that he leaves it. */
export function goToRoomList({ goTo, store }: LobbyPage) {
  store.setState({ isLeaving: true });
  goTo(listPath(store.getState().room?.gameId));
}

export function goToGamePage({ goTo, roomId, store }: LobbyPage, options?: { replace: boolean }) {
  blurActiveElement();
  store.setState({ isLeaving: true });
  goTo(`/rooms/${roomId}/game`, { ...options, room: store.getState().room });
}

/** Broadcasts name a match without its state, which differs between players: the match page asks for it. */
export function keepMatchOfRoom({ roomId }: LobbyPage, { activeMatch, status }: RoomRecord) {
  if (status !== 'in_game' || !activeMatch?.state) return;
  const { matchId, gameSlug, state } = activeMatch;
  setActiveGame({ roomId, matchId, gameSlug, state });
}
