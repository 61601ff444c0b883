/*
 * Keeps the lobby in step with the room's channel, from the join on connecting to the leave after
 * unmounting. Room states update the store, or send the user away if his seat is gone; refusals
 * become a toast, a subscription prompt or a departure; a started match leads to its page. The
 * store's isLeaving flag and the pending leave mark are shared by these paths, so that a departure
 * already decided is not made twice.
 */
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { classifyAuthError } from '#core/credentials/classifyAuthError.ts';
import { setActiveGame, setLastFinishedGame } from '#core/match/activeGameStore.ts';
import { isRoomGoneError } from '#core/match/roomReturn.ts';
import { withoutJoiners } from '#core/messages/joiners.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { clearPendingRoomLeave, isPendingRoomLeave, markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { handleDailyGameLimitError } from '#core/rest/dailyLimit.ts';
import { openRoomChannel } from '#core/roomChannel.ts';
import { isTool } from '#rules/catalogue.ts';
import type {
  GameFinishedMessage,
  RoomErrorMessage,
  RoomGameStartedMessage,
  RoomUserLeftMessage,
} from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { playPlayerLeftSound } from '../visit/playerLeftSound.ts';
import { emit, isMember, isRoomShown, sendLeave } from '../visit/roomVisit.ts';
import { repeatDecisions } from './decisions.ts';
import {
  goToGamePage,
  goToRoomList,
  type LobbyPage,
  leaveGoneRoom,
  leaveToRoomList,
  showLobbyError,
  syncActiveGameFromRoom,
} from './lobbyPage.ts';

const logStyle = 'color:#ef4444;font-weight:bold';
const fullText = 'اتاق پر است';
const kickedText = 'شما از این اتاق اخراج شده‌اید';

/** Message when an error removes the user from the room; null for errors after which he stays. */
function dismissalText(message: string): string | null {
  // Joiners are stripped from both sides, so that spellings which differ just in them compare as
  // equal.
  const text = withoutJoiners(message);
  if (text === withoutJoiners(kickedText)) return kickedText;
  // Accepts the English text or any message containing the Persian phrase, and shows the same
  // Persian text for both.
  return text === 'Room is full' || text.includes('پر است') ? fullText : null;
}

/** Leaves the room when the page unmounts, unless the user went to another page of the room. */
function leaveAfterNavigation(page: LobbyPage) {
  const { roomId, store } = page;
  const isDecided = () => store.getState().isLeaving || isPendingRoomLeave(roomId);
  if (isDecided()) return;
  // Deferred, so that another page of this room opened by the same navigation can show itself
  // first. The conditions are checked again because they may have changed meanwhile.
  setTimeout(() => {
    if (isDecided() || isRoomShown(roomId)) return;
    markPendingRoomLeave(roomId);
    sendLeave(page);
  });
}

/** Joins the room's channel and updates the page from its messages. Returns a function that ends it. */
export function followLobby(page: LobbyPage): () => void {
  const { roomId, store, userId } = page;

  /** The next state of the room answers this page's own join. */
  let isJoining = false;

  const showRoom = (room: RoomRecord) => {
    // A state that arrives after the departure was decided would otherwise navigate a second time.
    if (store.getState().isLeaving) return;
    // Taken and cleared before any return below, so just one state counts as the answer to a join.
    const isAnswer = isJoining;
    isJoining = false;
    if (isMember(room, userId)) {
      clearPendingRoomLeave(roomId);
      page.rememberMembership(room.gameId);
    } else if (page.wasRoomMember()) {
      // He had a seat and is no longer listed. Somebody who never was a member goes on and sees
      // the room as a visitor.
      leaveToRoomList(page, room.gameId);
      return;
    }
    store.setState({ room, error: null });
    syncActiveGameFromRoom(page, room);
    if (!isAnswer || !isMember(room, userId)) return;
    // A match that started just before the join was announced to nobody here.
    if (room.status === 'in_game' && room.activeMatch) goToGamePage(page);
    else repeatDecisions(page);
  };

  // The order matters: a missing room, the daily limit and a needed subscription have their own
  // handling, and only what remains is treated as a plain error that may remove the user.
  const takeRefusal = (refusal: RoomErrorMessage) => {
    if (isRoomGoneError(refusal)) {
      if (refusal.closingNotice) {
        showToast(refusal.closingNotice, 'info');
        leaveToRoomList(page);
      } else {
        leaveGoneRoom(page);
      }
      return;
    }
    if (handleDailyGameLimitError(refusal)) {
      // The start is over, so the owner can try again later.
      store.setState({ error: null, isStarting: false });
      return;
    }
    if (refusal.code === 'SUBSCRIPTION_NEEDED') {
      store.setState({ isSubscriptionNeeded: true });
      return;
    }
    console.error(`%c[NuVaro][lobby] room:error (roomId=${roomId})\n→ ${refusal.message}`, logStyle, refusal);
    const { room } = store.getState();
    // Before the first room state nobody is known to be outside, so an unfamiliar refusal is then
    // shown as an error. Once the room is loaded, the same refusal sends a visitor back to the
    // list, while a member stays.
    const isOutside = room !== null && !isMember(room, userId);
    const dismissal = dismissalText(refusal.message) ?? (isOutside ? refusal.message : null);
    if (dismissal) {
      showToast(dismissal);
      goToRoomList(page);
    } else {
      showLobbyError(page, refusal.message);
    }
  };

  const enterMatch = ({ matchId, gameSlug, initialState, loadingGate }: RoomGameStartedMessage) => {
    // Stored before navigating, so that the match page finds the game when it opens.
    setActiveGame({ roomId, matchId, gameSlug, state: initialState, loadingGate: Boolean(loadingGate) });
    if (!isTool(gameSlug)) void appTutorialStore.getState().complete();
    goToGamePage(page);
  };

  const takeResult = (message: GameFinishedMessage) => {
    setLastFinishedGame(message);
    page.refreshResults();
  };

  const noticeLeaver = ({ userId: leaverId }: RoomUserLeftMessage) => {
    // The user's own leave is already under way and has its own navigation.
    if (isPendingRoomLeave(roomId)) return;
    if (leaverId === userId) leaveToRoomList(page);
    else playPlayerLeftSound();
  };

  // Runs again on reconnecting. Membership is read at that moment, so a visitor who has since got
  // a seat then asks to come back as an existing member only.
  const joinRoom = () => {
    isJoining = true;
    emit(page, socketEvents.roomJoin, { roomId, existingMemberOnly: page.wasRoomMember() });
  };

  const takeConnectError = (error: Error) => {
    console.error(
      `%c[NuVaro][lobby] socket connect_error (roomId=${roomId})\n→ ${error.message}`,
      logStyle,
      error,
    );
    showLobbyError(page, classifyAuthError(error).message);
  };

  const channel = openRoomChannel(page);
  channel.onRoom(showRoom);
  channel.listen(socketEvents.roomError, takeRefusal);
  channel.listen(socketEvents.roomGameStarted, enterMatch);
  channel.listen(socketEvents.gameFinished, takeResult);
  channel.listen(socketEvents.roomUserLeft, noticeLeaver);
  channel.onConnectError(takeConnectError);
  // Registered last, so that the other handlers are in place before the join can be answered.
  channel.onConnect(joinRoom);

  return () => {
    // Closed first, so that messages caused by leaving no longer reach this page.
    channel.close();
    leaveAfterNavigation(page);
  };
}
