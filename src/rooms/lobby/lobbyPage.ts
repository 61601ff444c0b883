import { createStore, type StoreApi } from 'zustand/vanilla';
import { blurActiveElement } from '#core/blurActiveElement.ts';
import { getSocket } from '#core/channel.ts';
import { setActiveGame } from '#core/match/activeGameStore.ts';
import { showToast } from '#core/messages/toastStore.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import type { SocketEventName } from '#runtime/rules/socketEvents.ts';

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

/** One visit of a room's lobby: what the message handlers and commands need to know and to reach. */
export interface LobbyPage {
  roomId: string;
  token: string;
  /** UUID. */
  userId: string;
  store: StoreApi<LobbyState>;
  rememberMembership: (gameId: string) => void;
  returnToRoomList: (gameId?: string) => void;
  wasRoomMember: () => boolean;
  goTo: (path: string, options?: { replace: boolean }) => void;
  /** Points, level and results have changed. */
  refreshResults: () => void;
}

export const createLobbyStore = () =>
  createStore<LobbyState>()(() => ({
    room: null,
    isLoading: true,
    error: null,
    isLeaving: false,
    isStarting: false,
  }));

export const isMember = (room: RoomRecord, userId: string) =>
  room.players.some((player) => player.userUuid === userId);

export function emit({ token }: LobbyPage, event: SocketEventName, message: object) {
  getSocket(token).emit(event, message);
}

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
  goTo(listPath(store.getState().room?.gameId), { replace: true });
}

export function goToGamePage({ goTo, roomId, store }: LobbyPage, options?: { replace: boolean }) {
  blurActiveElement();
  store.setState({ isLeaving: true });
  goTo(`/rooms/${roomId}/game`, options);
}

/** Broadcasts name a match without its state, which differs between players: the match page asks for it. */
export function keepMatchOfRoom({ roomId }: LobbyPage, { activeMatch, status }: RoomRecord) {
  if (status !== 'in_game' || !activeMatch?.state) return;
  const { matchId, gameSlug, state } = activeMatch;
  setActiveGame({ roomId, matchId, gameSlug, state });
}
