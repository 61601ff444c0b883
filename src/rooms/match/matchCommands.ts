import { getSocket } from '#core/channel.ts';
import { setActiveGame } from '#core/match/activeGameStore.ts';
import { getServerNow } from '#core/match/clock.ts';
import {
  beginPrediction,
  isMoveAwaited,
  keepSentMove,
  matchSyncStore,
  type SentMove,
} from '#core/match/matchSyncStore.ts';
import { createId } from '#core/messages/createId.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { clearPendingRoomLeave, markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { leaveVoice } from '#core/voice/controls.ts';
import type {
  GameActionIntent,
  GameActionMessage,
  GameLeaveMessage,
  LeaveAnswer,
  MatchReference,
} from '#rules/records/match.ts';
import { getDevPausedAt } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { emit, sendLeave, sendNow } from '../visit/roomVisit.ts';
import { joinMatchRoom, leaveMatchFor, type MatchPage, readPageGame } from './matchPage.ts';
import { planMove } from './moves.ts';

function sendAction(page: MatchPage, message: GameActionMessage) {
  keepSentMove(message);
  emit(page, socketEvents.gameAction, message);
}

/** Returns the id of the action, or null when nothing was sent. */
export function sendGameAction(
  page: MatchPage,
  { type, payload, predictedState }: GameActionIntent,
): string | null {
  const { confirmedState, version: baseVersion } = matchSyncStore.getState();
  const game = readPageGame(page.roomId);
  if (!game || getDevPausedAt(confirmedState) !== null) return null;
  // Of several moves in one position only the first can count.
  if (isMoveAwaited({ matchId: game.matchId, version: baseVersion })) return null;
  const actionId = createId();
  if (predictedState) {
    beginPrediction(actionId, type, predictedState);
    setActiveGame({ ...game, state: predictedState });
  }
  const { roomId, matchId } = game;
  sendAction(page, { roomId, matchId, type, payload, actionId, baseVersion });
  return actionId;
}

/**
 * Sends a move once more that was refused as outdated, if only another player's departure has crossed it. Returns false
 * when the situation has changed.
 */
export function repeatRefusedMove(page: MatchPage, { message, validOn }: SentMove): boolean {
  const { version } = matchSyncStore.getState();
  const isValid = validOn === version && message.baseVersion < version;
  if (isValid) sendAction(page, { ...message, baseVersion: version });
  return isValid;
}

export function sendMove(page: MatchPage, type: string, ...move: unknown[]) {
  const state = readPageGame(page.roomId)?.state;
  const hasPending = matchSyncStore.getState().sentMove !== null;
  const intent = state && planMove(state, { userId: page.userId, hasPending }, type, ...move);
  if (intent) sendGameAction(page, intent);
}

/** Votes to cancel the match, or withdraws the vote. */
export function toggleCancelVote(page: MatchPage) {
  const game = readPageGame(page.roomId);
  if (!game) return;
  const match: MatchReference = { roomId: page.roomId, matchId: game.matchId };
  sendNow(page, socketEvents.gameCancelRequest, match);
}

const noAnswerText = 'خروج از بازی انجام نشد. اتصال اینترنت را بررسی کنید.';

export type LeaveDialogMode = 'leave' | 'force_cancel';

const answerLimitMs = 8000;
/** Shorter, so that the answer to whatever the server accepts is still awaited. */
const validMs = 5000;

/** A request without an answer counts as refused, and the server ignores it if it arrives later. */
const requestLeave = (page: MatchPage, match: GameLeaveMessage): Promise<LeaveAnswer> =>
  getSocket(page.token)
    .timeout(answerLimitMs)
    .emitWithAck(socketEvents.gameLeave, { ...match, validUntil: getServerNow() + validMs })
    .catch(() => ({ ok: false, message: noAnswerText }));

/** Returns true when the user has left, or the match is cancelled for everyone. */
export async function leaveMatch(page: MatchPage, mode: LeaveDialogMode): Promise<boolean> {
  const { roomId } = page;
  const game = readPageGame(roomId);
  const isForced = game !== null && mode === 'force_cancel';
  if (!isForced) {
    leaveVoice();
    markPendingRoomLeave(roomId);
  }
  if (game) {
    const match: GameLeaveMessage = { roomId, matchId: game.matchId };
    const answer = await requestLeave(page, isForced ? { ...match, forceCancel: true } : match);
    if (!answer.ok) {
      // The user stays, so the room's messages must be handled again, and those that were ignored meanwhile repeated.
      clearPendingRoomLeave(roomId);
      if (getSocket(page.token).connected) joinMatchRoom(page);
      showToast(answer.message || 'خروج از بازی انجام نشد');
      return false;
    }
  } else {
    sendLeave(page, { isMatchMeant: true });
  }
  // After a cancellation for everyone, the server's next messages end the match.
  if (isForced) return true;
  // A player who has left receives no message about the match's end.
  page.refreshResults();
  leaveMatchFor(page, '/games');
  return true;
}
