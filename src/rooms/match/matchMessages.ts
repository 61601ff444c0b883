import { getSocket } from '#core/channel.ts';
import { activeGameStore, clearActiveGame } from '#core/match/activeGameStore.ts';
import { recordServerTime } from '#core/match/clock.ts';
import {
  applyEvents,
  applySync,
  clearMatch,
  hasVersionGap,
  matchSyncStore,
  rejectPrediction,
  setBootstrap,
} from '#core/match/matchSyncStore.ts';
import { isRoomGoneError } from '#core/match/roomReturn.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import type {
  GameEventsMessage,
  GameFinishedMessage,
  GameRejectedMessage,
  GameStateMessage,
  GameSyncMessage,
  LoadingGate,
  RoomErrorMessage,
  RoomGameStartedMessage,
  RoomUserLeftMessage,
} from '#runtime/rules/records/match.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { type SocketEventName, socketEvents } from '#runtime/rules/socketEvents.ts';
import { createInitialLoadingGate } from './loadingGate.ts';
import { createMatchEnding } from './matchEnding.ts';
import { emit, endGate, isTool, keepActiveGame, type MatchPage, requestSync } from './matchPage.ts';
import { playPlayerLeftSound } from './playerLeftSound.ts';

const isStaleVersion = (reason: string) => /stale\s*base\s*version/i.test(reason);

/** Keeps the page's match current until the returned function is called. */
export function followMatch(page: MatchPage): () => void {
  const { roomId, store, userId } = page;
  const ending = createMatchEnding(page);

  const showRoom = (room: RoomRecord) => {
    if (room.id !== roomId || isPendingRoomLeave(roomId)) return;
    if (!room.players.some((player) => player.userUuid === userId)) {
      page.returnToRoomList(room.gameId);
      return;
    }
    page.rememberMembership(room.gameId);
    store.setState({ room });
    const { status, activeMatch } = room;
    if (status === 'in_game' && activeMatch && !activeGameStore.getState().activeGame) {
      requestSync(page, activeMatch.matchId);
    }
    if (status === 'waiting' && !ending.getMatchId()) {
      endGate(page);
      clearMatch();
      clearActiveGame();
    }
  };

  const startMatch = (message: RoomGameStartedMessage) => {
    const { matchId, gameSlug, version = 0, initialState: state, serverTime } = message;
    if (ending.getMatchId() !== matchId) ending.cancel();
    setBootstrap({ roomId, matchId, gameSlug, version, state, serverTime });
    const loadingGate = Boolean(message.loadingGate);
    keepActiveGame({ roomId, matchId, gameSlug, state, loadingGate });
    const { gate, isGateFromServer } = store.getState();
    if (!loadingGate || isTool(gameSlug) || (gate && isGateFromServer)) return;
    store.setState({
      gate: createInitialLoadingGate({ roomId, matchId, gameSlug, state, serverTime }),
      isGateFromServer: false,
    });
  };

  const showGate = (gate: LoadingGate) => {
    if (isTool(gate.gameSlug)) return;
    recordServerTime(gate.serverTime);
    if (gate.phase !== 'started') {
      store.setState({ gate, isGateFromServer: true });
      return;
    }
    const wasGated = store.getState().gate || activeGameStore.getState().activeGame?.loadingGate;
    endGate(page, gate.matchId);
    if (wasGated) requestSync(page, gate.matchId);
  };

  const takeSync = (message: GameSyncMessage) => {
    applySync(message);
    keepActiveGame(message);
    if (message.loadingGate === false) endGate(page, message.matchId);
  };

  const takeState = (message: GameStateMessage) => {
    const { version = matchSyncStore.getState().version, serverTime = Date.now() } = message;
    applySync({ ...message, version, serverTime });
    keepActiveGame(message);
  };

  const takeEvents = (message: GameEventsMessage) => {
    const isBehind = hasVersionGap(message);
    applyEvents(message);
    if (isBehind) requestSync(page, message.matchId);
    keepActiveGame(message);
    if (message.events.some(({ type }) => type === 'match.loading_complete')) endGate(page, message.matchId);
  };

  const takeRefusal = ({ actionId, reason, matchId }: GameRejectedMessage) => {
    if (actionId) rejectPrediction(actionId);
    if (!isStaleVersion(reason ?? '')) showToast(reason || 'حرکت رد شد');
    requestSync(page, matchId);
  };

  const showFailure = (failure: RoomErrorMessage) => {
    if (isRoomGoneError(failure)) page.returnToRoomList();
    else showToast(failure.message);
  };

  const noticeLeaver = ({ userId: leaverId, match }: RoomUserLeftMessage) => {
    if (isPendingRoomLeave(roomId)) return;
    if (leaverId === userId) {
      page.returnToRoomList();
      return;
    }
    if (match && match.id !== activeGameStore.getState().activeGame?.matchId) return;
    playPlayerLeftSound();
    if (match) showToast(`${match.playerName} از بازی خارج شد`, 'info');
  };

  const joinRoom = () => {
    if (!isPendingRoomLeave(roomId)) {
      emit(page, socketEvents.roomJoin, { roomId, existingMemberOnly: true });
    }
  };

  const socket = getSocket(page.token);
  const stops: (() => void)[] = [];
  const listen = <Message>(event: SocketEventName | 'connect', handle: (message: Message) => void) => {
    socket.on<string>(event, handle);
    stops.push(() => socket.off(event, handle));
  };
  /** Errors may come without a room; then they belong to this one. */
  const listenHere = <Message extends { roomId?: string }>(
    event: SocketEventName,
    handle: (message: Message) => void,
  ) =>
    listen<Message>(event, (message) => {
      if (message.roomId === undefined || message.roomId === roomId) handle(message);
    });

  listen(socketEvents.roomState, showRoom);
  listenHere(socketEvents.roomGameStarted, startMatch);
  listenHere(socketEvents.gameLoadingState, showGate);
  listenHere(socketEvents.gameSync, takeSync);
  listenHere(socketEvents.gameEvents, takeEvents);
  listenHere(socketEvents.gameState, takeState);
  listenHere(socketEvents.gameRejected, takeRefusal);
  listenHere<GameFinishedMessage>(socketEvents.gameFinished, ending.finish);
  listenHere(socketEvents.roomError, showFailure);
  listenHere(socketEvents.gameError, showFailure);
  listenHere(socketEvents.roomUserLeft, noticeLeaver);
  listen('connect', joinRoom);
  if (socket.connected) joinRoom();

  return () => {
    ending.cancel();
    for (const stop of stops) stop();
  };
}
