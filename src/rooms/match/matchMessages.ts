/*
 * Connects one room's socket channel to the stores that the match page reads. Messages that carry
 * match state go through `storeMatch`, which changes the sync store first and the active game
 * after it; the room, the gate and the told cancel votes go to the page's own store. A handler
 * that finds its state incomplete or refused asks for a sync, and `takeSync` receives the answer.
 * The ending is shared by the handlers: it is cancelled when a different match starts and when the
 * returned function runs.
 */
import { activeGameStore, clearActiveGame } from '#core/match/activeGameStore.ts';
import { getServerNow, recordServerTime } from '#core/match/clock.ts';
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
import { removeToast, showToast } from '#core/messages/toastStore.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { openRoomChannel } from '#core/roomChannel.ts';
import { displayNameOf } from '#people/names.ts';
import { isTool } from '#rules/catalogue.ts';
import type {
  GameEventsMessage,
  GameRejectedMessage,
  GameStateMessage,
  GameSyncMessage,
  LoadingGate,
  RoomErrorMessage,
  RoomGameStartedMessage,
  RoomUserLeftMessage,
} from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { playPlayerLeftSound } from '../visit/playerLeftSound.ts';
import { isMember } from '../visit/roomVisit.ts';
import { createMatchEnding } from './ending/matchEnding.ts';
import { createInitialLoadingGate } from './loading/loadingGate.ts';
import { repeatRefusedMove } from './matchCommands.ts';
import { endGate, joinMatchRoom, type MatchPage, requestSync, storeMatch } from './matchPage.ts';

/** Long enough to read it while watching the board. */
const cancelVoteShownMs = 6000;

/**
 * Replaces the server's reason for a stale move, and is only shown if the refusal also came late.
 */
const lateText = 'حرکت شما دیر رسید و انجام نشد.';
/** An answer that takes longer was held up by a break of the connection. */
const lateAnswerMs = 1500;

/**
 * Recognizes the refusal by its wording, in any letter case and with or without white space:
 * "StaleBaseVersion" and "stale base version" both match.
 */
const isStaleVersion = (reason: string) => /stale\s*base\s*version/i.test(reason);

/** Updates the page's match from socket messages. Returns a function that ends it. */
export function followMatch(page: MatchPage): () => void {
  const { roomId, store, userId } = page;
  const ending = createMatchEnding(page);
  // Toast ids, kept so that the returned function can remove those that are still on screen.
  const shownCancelVotes: (string | undefined)[] = [];

  /** Once for each player, however often he changes his mind. Who wants the same himself need not be asked. */
  const tellCancelVotes = ({ activeMatch, players }: RoomRecord) => {
    const voters = players.filter(({ cancelRequested }) => cancelRequested);
    if (voters.some(({ userUuid }) => userUuid === userId)) return;
    for (const voter of voters) {
      // Read anew for each voter, because the previous turn of the loop may have added a vote.
      const { toldCancelVotes } = store.getState();
      // The match id is part of the key, so the same player's vote in the next match is told
      // again: "m1:u7" does not cover "m2:u7".
      const vote = `${activeMatch?.matchId}:${voter.userUuid}`;
      if (toldCancelVotes.includes(vote)) continue;
      store.setState({ toldCancelVotes: [...toldCancelVotes, vote] });
      const text = `${displayNameOf(voter)} درخواست لغو بازی دارد. اگر موافقی، در منو «لغو بازی» را بزن.`;
      shownCancelVotes.push(showToast(text, 'info', cancelVoteShownMs));
    }
  };

  const showRoom = (room: RoomRecord) => {
    // While the user's own leave is under way, updates must not bring the room back or navigate a
    // second time.
    if (isPendingRoomLeave(roomId)) return;
    if (!isMember(room, userId)) {
      page.returnToRoomList(room.gameId);
      return;
    }
    page.rememberMembership(room.gameId);
    store.setState({ room });
    tellCancelVotes(room);
    const { status, activeMatch } = room;
    // The room can report a running match before this page holds any state of it; the sync fetches
    // that state.
    if (status === 'in_game' && activeMatch && !activeGameStore.getState().activeGame) {
      requestSync(page, activeMatch.matchId);
    }
    // A waiting room normally means that the stored match is over. While the ending still holds a
    // match id, the match stays stored so that its last board remains visible.
    if (status === 'waiting' && !ending.getMatchId()) {
      endGate(page);
      clearMatch();
      clearActiveGame();
    }
  };

  const startMatch = (message: RoomGameStartedMessage) => {
    const { matchId, gameSlug, version = 0, initialState: state, serverTime } = message;
    // A repeated start of the match that is ending leaves the ending alone; a different match
    // replaces it.
    if (ending.getMatchId() !== matchId) ending.cancel();
    const loadingGate = Boolean(message.loadingGate);
    storeMatch({ roomId, matchId, gameSlug, version, state, serverTime, loadingGate }, setBootstrap);
    const { gate, isGateFromServer } = store.getState();
    // The placeholder only bridges the time until the server's gate arrives, so it must not
    // overwrite a gate that the server has already sent.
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
    // Has to be read before `endGate`, which clears both of these values.
    const wasGated = store.getState().gate || activeGameStore.getState().activeGame?.loadingGate;
    endGate(page, gate.matchId);
    // Without a gate on this page nothing was held back, so no sync is requested.
    if (wasGated) requestSync(page, gate.matchId);
  };

  /** Why a move was refused that the player had long taken for played; told with the state that shows it. */
  let lateRefusal: { matchId: string; text: string } | null = null;

  const takeSync = (message: GameSyncMessage) => {
    // The new state is stored first, so that the late refusal is told beside the board that shows
    // it.
    storeMatch(message, applySync);
    if (lateRefusal?.matchId === message.matchId) showToast(lateRefusal.text);
    // Dropped with the first sync of whichever match, so an old refusal cannot turn up later.
    lateRefusal = null;
    // Only an explicit false ends the gate; a sync without the field leaves it as it is.
    if (message.loadingGate === false) endGate(page, message.matchId);
  };

  const takeState = (message: GameStateMessage) => {
    // A message without a version counts as the version already held, and one without a time as
    // sent now by the game clock.
    const { version = matchSyncStore.getState().version, serverTime = getServerNow() } = message;
    storeMatch({ ...message, version, serverTime }, applySync);
  };

  const takeEvents = (message: GameEventsMessage) => {
    // Asked before the events are applied, since applying them changes the store that the gap is
    // measured against.
    const isBehind = hasVersionGap(message);
    storeMatch(message, applyEvents);
    if (isBehind) requestSync(page, message.matchId);
    if (message.events.some(({ type }) => type === 'match.loading_complete')) endGate(page, message.matchId);
  };

  const takeRefusal = ({ actionId, reason, matchId }: GameRejectedMessage) => {
    const { sentMove } = matchSyncStore.getState();
    // Looked up before `rejectPrediction` touches the store. A refusal of some other action leaves
    // this null, so it is neither repeated nor treated as late.
    const refused = sentMove?.message.actionId === actionId ? sentMove : null;
    if (actionId) rejectPrediction(actionId);
    requestSync(page, matchId);
    const isStale = isStaleVersion(reason ?? '');
    // A stale move that could be sent again needs no message, as the player's wish is still being
    // carried out.
    if (isStale && refused && repeatRefusedMove(page, refused)) return;
    const text = isStale ? lateText : reason || 'حرکت رد شد';
    // With a move sent at 10000, a refusal at 11600 took 1600 ms and waits for the sync; one at
    // 11500 took exactly 1500 ms and is not late. A stale refusal that came in time is passed over
    // silently.
    if (refused && Date.now() - refused.sentAt > lateAnswerMs) lateRefusal = { matchId, text };
    else if (!isStale) showToast(text);
  };

  const showFailure = (failure: RoomErrorMessage) => {
    if (!isRoomGoneError(failure)) {
      showToast(failure.message);
      return;
    }
    if (failure.closingNotice) showToast(failure.closingNotice, 'info');
    page.returnToRoomList();
  };

  const noticeLeaver = ({ userId: leaverId, match }: RoomUserLeftMessage) => {
    if (isPendingRoomLeave(roomId)) return;
    // The user's own departure can arrive without a leave pending on this page; the page then goes
    // back to the list.
    if (leaverId === userId) {
      page.returnToRoomList();
      return;
    }
    // A departure from a match other than the displayed one is ignored. One without a match still
    // plays the sound, but shows no text.
    if (match && match.id !== activeGameStore.getState().activeGame?.matchId) return;
    playPlayerLeftSound();
    if (match) showToast(`${match.playerName} از بازی خارج شد`, 'info');
  };

  const joinRoom = () => {
    if (!isPendingRoomLeave(roomId)) joinMatchRoom(page);
  };

  const channel = openRoomChannel(page);
  channel.onRoom(showRoom);
  channel.listen(socketEvents.roomGameStarted, startMatch);
  channel.listen(socketEvents.gameLoadingState, showGate);
  channel.listen(socketEvents.gameSync, takeSync);
  channel.listen(socketEvents.gameEvents, takeEvents);
  channel.listen(socketEvents.gameState, takeState);
  channel.listen(socketEvents.gameRejected, takeRefusal);
  channel.listen(socketEvents.gameFinished, ending.finish);
  channel.listen(socketEvents.roomError, showFailure);
  channel.listen(socketEvents.gameError, showFailure);
  channel.listen(socketEvents.roomUserLeft, noticeLeaver);
  channel.onConnect(joinRoom);
  // The callback reads the store whenever it is called, so it gives the move that is awaited at
  // that moment, or null if there is none.
  channel.repeatUnanswered(
    socketEvents.gameAction,
    () => matchSyncStore.getState().sentMove?.message ?? null,
  );

  return () => {
    ending.cancel();
    channel.close();
    // They ask for something that the menu of a match offers.
    for (const id of shownCancelVotes) if (id) removeToast(id);
  };
}
